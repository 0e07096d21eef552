/*
 * Tests storage at three levels: on a disk in memory that can fail on demand, in real folders, and
 * sealed with a pass phrase. The disks that fail are small subclasses of MemoryDisk, and the tests
 * look at its map of files to see what was really left behind. Many steps call files_on() or
 * sealed() anew on the same storage, as a program would that has been started again.
 */
#include "engine/core/files.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

namespace {

const std::string OLD = "the old state", NEW = "the new state, which is longer";

// Gives "" for whatever can't be read, so a missing, a broken and an empty file look alike here.
std::string content(const Files& files, const std::string& name) {
  std::string content;
  return files.read(name, content) == READ ? content : "";
}

TEST(Files, cut_off_at_any_moment_hold_the_old_state_or_the_new_one) {
  int old_ones = 0, new_ones = 0;
  for (int steps = 0; steps < 100; ++steps) {
    const auto disk = std::make_shared<MemoryDisk>();
    files_on(disk)->write("save", OLD);
    disk->steps = steps;
    // The answer counts as much as the content: write() has to say true exactly when the new state
    // is found afterwards.
    const bool said_done = files_on(disk)->write("save", NEW);
    disk->steps = -1;
    const std::string found = content(*files_on(disk), "save");
    EXPECT_TRUE(found == OLD || found == NEW) << steps << ": " << found;
    EXPECT_EQ(said_done, found == NEW) << steps;
    (found == OLD ? old_ones : new_ones)++;
  }
  // NEW has 30 characters, so 31 of the 100 runs have to end with the old state and the other 69
  // with the new one.
  EXPECT_EQ(old_ones, int(NEW.size()) + 1);
  EXPECT_GT(new_ones, 0);
}

TEST(Files, leave_nothing_on_a_disk_that_had_no_room_for_them) {
  struct FullDisk : MemoryDisk {
    bool put(const std::string& name, std::string_view content) override {
      // Leaves the stump "the n" behind and reports failure, so write() has to clear it away
      // itself. The old state is put straight into the map below, since this put() could not store
      // it.
      MemoryDisk::put(name, content.substr(0, 5));
      return false;
    }
  };
  const auto disk = std::make_shared<FullDisk>();
  disk->files["save"] = OLD;
  EXPECT_FALSE(files_on(disk)->write("save", NEW));
  EXPECT_EQ(disk->files, (std::map<std::string, std::string>{{"save", OLD}}));
}

TEST(Files, that_cannot_be_read_are_kept_aside_and_not_in_the_way) {
  struct WornDisk : MemoryDisk {
    Found read(const std::string& name, std::string& content) const override {
      const Found found = MemoryDisk::read(name, content);
      // Breaks on the content, not on the name: once NEW is stored as "save", the same name can be
      // read again.
      return found == READ && content == OLD ? BROKEN : found;
    }
  };
  const auto disk = std::make_shared<WornDisk>();
  disk->files["save"] = OLD;
  const auto files = files_on(disk);
  std::string found;
  EXPECT_EQ(files->read("save", found), BROKEN);
  files->keep_aside("save");  // read() has done so: nothing is left to keep
  EXPECT_TRUE(files->write("save", NEW));
  EXPECT_EQ(disk->files, (std::map<std::string, std::string>{{"save", NEW}, {"save.broken-1", OLD}}));
  // NEW was readable and is put aside all the same. It gets number 2, as number 1 is taken and
  // must not be overwritten.
  files->keep_aside("save");
  EXPECT_EQ(
      disk->files, (std::map<std::string, std::string>{{"save.broken-1", OLD}, {"save.broken-2", NEW}}));
}

TEST(Files, that_go_while_they_are_read_can_be_written_again) {
  struct HastyDisk : MemoryDisk {
    mutable bool has_gone = false;  // in the middle of the first read
    Found read(const std::string& name, std::string& content) const override {
      // The exchange returns the old flag: the first read is BROKEN, later ones reach the empty
      // disk. So there is no file to put aside after the failure, and that must not block the
      // write.
      return std::exchange(has_gone, true) ? MemoryDisk::read(name, content) : BROKEN;
    }
  };
  const auto files = files_on(std::make_shared<HastyDisk>());
  std::string found;
  EXPECT_EQ(files->read("save", found), BROKEN);
  EXPECT_TRUE(files->write("save", NEW));
}

// The process id keeps test runs at the same time apart. The folder is also removed beforehand, in
// case a run that was broken off has left one with the same id.
struct OnDisk : testing::Test {
  const std::string folder = testing::TempDir() + "files_test" + std::to_string(getpid());
  OnDisk() { std::filesystem::remove_all(folder); }
  ~OnDisk() override { std::filesystem::remove_all(folder); }
};

TEST_F(OnDisk, files_lie_in_their_folder_and_no_name_leads_out_of_it) {
  const auto files = files_in(folder + "/player");
  EXPECT_TRUE(files->write("chats/today.txt", "olá"));
  EXPECT_EQ(content(*files_in(folder), "player/chats/today.txt"), "olá");
  // The folder exists by now, because the write above had to make it. The file lies one level
  // above "player", just where "../secret" would lead.
  std::ofstream(folder + "/secret") << "secret";
  // Besides ways out of the folder there are names that no file can have: "chats" is a folder by
  // now, and 300 characters are more than common file systems allow.
  const std::string names[] = {
      "../secret", "chats/../../secret", "", "/etc/passwd", ".", "chats", std::string(300, 'x')};
  for (const std::string& name : names) {
    EXPECT_EQ(content(*files, name), "") << name;
    EXPECT_FALSE(files->write(name, "changed")) << name;
    EXPECT_EQ(content(*resources_in({folder + "/player"}), name), "") << name;
  }
  EXPECT_EQ(content(*files_in(folder), "secret"), "secret");
}

TEST_F(OnDisk, resources_come_from_the_first_folder_that_has_them) {
  files_in(folder + "/built")->write("a", "built");
  files_in(folder + "/source")->write("a", "source");
  files_in(folder + "/source")->write("b", "source");
  const auto resources = resources_in({folder + "/built", folder + "/source"});
  // Both folders have "a" and the first one wins; "b" is found in the second only.
  EXPECT_EQ(content(*resources, "a") + content(*resources, "b"), "builtsource");
  EXPECT_FALSE(resources->write("a", "changed"));
}

TEST(SealedFiles, notice_every_changed_byte_and_keep_the_file_aside) {
  const auto disk = std::make_shared<MemoryDisk>();
  const auto plain = files_on(disk);
  const auto files = sealed(*plain, "open sesame");
  ASSERT_TRUE(files->write("save", OLD));
  EXPECT_EQ(content(*files, "save"), OLD);
  const std::string whole = disk->files["save"];
  EXPECT_EQ(whole.find("old state"), std::string::npos);

  for (size_t i = 0; i < whole.size(); ++i) {
    if (i == 8) i = 24;  // skips the salt: deriving a key from each changed one would take long
    std::string changed = whole;
    changed[i] ^= 1;
    // Replacing the whole map also drops the copy put aside in the last round, so the number is 1
    // each time.
    disk->files = {{"save", changed}};
    // A failed read must not hand out anything, not even a part of the content.
    std::string found = "untouched";
    EXPECT_EQ(files->read("save", found), BROKEN) << i;
    EXPECT_EQ(found, "untouched");
    EXPECT_EQ(disk->files["save.broken-1"], changed);
  }
  disk->files = {{"other", whole}, {"short", whole.substr(0, 30)}};
  EXPECT_EQ(content(*files, "other"), "");  // one file can't stand in for another
  EXPECT_EQ(content(*files, "short"), "");
}

TEST(SealedFiles, open_to_the_right_pass_phrase_only_also_in_the_next_run) {
  const auto plain = files_on(std::make_shared<MemoryDisk>());
  sealed(*plain, "open sesame")->write("save", OLD);
  // This object knows nothing but the phrase, so whatever else it needs to open the file has to
  // come from the disk.
  const auto next_run = sealed(*plain, "open sesame");
  EXPECT_EQ(content(*next_run, "save"), OLD);
  EXPECT_TRUE(next_run->write("save", NEW));
  EXPECT_EQ(content(*sealed(*plain, "open sesame"), "save"), NEW);
  EXPECT_EQ(content(*sealed(*plain, "open, please"), "save"), "");
}

TEST(Sha256, gives_the_known_digest) {
  // The well-known example for SHA-256, in lower-case hexadecimal digits.
  EXPECT_EQ(sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

}  // namespace
