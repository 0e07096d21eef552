/*
 * Answers on Linux what the layer asks of the system: folders, names, clocks, memory, libraries
 * and files. The functions keep no state between them, and a failure gives a fallback such as ".",
 * an empty text, null or false. To replace a file so that a power cut leaves either the old or the
 * new one, use write_through() on another name in the same folder, then rename_through() onto the
 * real one.
 */
#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/system/system.h"

// POSIX leaves it to the program to declare this. open_link() hands it to the child.
extern char** environ;

namespace engine::system {

std::string program_folder() {
  std::error_code failed;
  // The link leads to the running binary, whatever the working directory is.
  const auto program = std::filesystem::read_symlink("/proc/self/exe", failed);
  return failed ? "." : program.parent_path().string();
}

std::string player_folder(const std::string& game) {
  // With HOME=/home/me and no XDG_DATA_HOME, the game "x" gets /home/me/.local/share/x.
  const std::string data = setting("XDG_DATA_HOME"), home = setting("HOME");
  const std::string folder =
      (data.empty() ? (home.empty() ? "." : home + "/.local/share") : data) + "/" + game;
  std::error_code failed;
  // A failure isn't reported; the path is returned all the same, and opening a file there will
  // fail. The mode is also set on a folder that already existed.
  std::filesystem::create_directories(folder, failed);
  ::chmod(folder.c_str(), 0700);
  return folder;
}

std::string machine_id() {
  std::string id;
  // Reads up to the first white space, which drops the line break. If the file is missing, the
  // text stays empty.
  std::ifstream("/etc/machine-id") >> id;
  return id;
}

static utsname names() {
  // Zeroed, so that the names are empty texts if uname() fails.
  utsname names = {};
  uname(&names);
  return names;
}
std::string name() {
  return names().sysname;
}
std::string version() {
  return names().release;
}

std::string setting(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// Jumps when the system's clock is set, so measure spans with stopwatch() instead.
double wall_clock() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

Seconds stopwatch() {
  return std::chrono::duration<Seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Each thread has its own count, so only differences between two calls on the same thread mean
// anything.
Seconds time_worked() {
  std::timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

Day local_day() {
  const std::time_t now = std::time(nullptr);
  std::tm day = {};
  localtime_r(&now, &day);
  // tm counts years from 1900 and months from 0: 125 and 0 are January 2025.
  return {day.tm_year + 1900, day.tm_mon + 1, day.tm_mday};
}

void open_link(const std::string& url) {
  std::string program = "xdg-open", address = url;
  // The address goes to the program as one argument without a shell, so characters such as & mean
  // nothing special in it.
  char* const arguments[] = {program.data(), address.data(), nullptr};
  pid_t child;
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments, environ) != 0) return;
  // Somebody must wait for the child, or it stays behind as a zombie. A thread of its own does so
  // without holding up the game.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
}

// Memory in pages of 4 KB costs the first picture some 60 ms. And if threads had memory of their own, each
// would keep what the pictures of former battles left free there.
void prepare_memory() {
  mallopt(M_ARENA_MAX, 1);
  constexpr size_t SOON = 96 << 20, LARGE_PAGE = 2 << 20;
  // Whenever the heap has to grow, it grows by this much more than was asked.
  mallopt(M_TOP_PAD, SOON);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);             // the most that it takes
  void* volatile first = std::malloc(LARGE_PAGE);  // volatile, or the compiler leaves both out
  std::free(first);
  // A large page begins at a multiple of 2 MB, so the heap's end is rounded down: 0x12345678
  // becomes 0x12200000. The advice below is a mere hint, and its result is ignored.
  const uintptr_t end = reinterpret_cast<uintptr_t>(sbrk(0)) / LARGE_PAGE * LARGE_PAGE;
  madvise(reinterpret_cast<void*>(end - SOON), SOON, MADV_HUGEPAGE);
}

void give_back_memory() {
  malloc_trim(0);
}

void keep_loaded(std::vector<std::string> libraries) {
  const auto keep = [](dl_phdr_info* library, size_t, void* names) {
    const std::string_view path = library->dlpi_name;
    // Parts of a path are enough: "libGL" finds /usr/lib/libGL.so.1. NOLOAD loads nothing new, and
    // NODELETE keeps the library even after its last dlclose().
    for (const std::string& name : *static_cast<std::vector<std::string>*>(names))
      if (path.find(name) != path.npos) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
    // Anything but 0 would end the walk through the libraries.
    return 0;
  };
  dl_iterate_phdr(keep, &libraries);
}

std::shared_ptr<const std::string_view> mapped(const std::string& path) {
  const int handle = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (handle < 0) return nullptr;
  struct stat about = {};
  // Folders and devices count as size 0, and so does an empty file, which mmap() would refuse.
  const size_t size = ::fstat(handle, &about) == 0 && S_ISREG(about.st_mode) ? size_t(about.st_size) : 0;
  void* const content = size ? ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, handle, 0) : MAP_FAILED;
  ::close(handle);
  if (content == MAP_FAILED) return nullptr;
  madvise(content, size, MADV_WILLNEED);  // the disk begins now, so nobody waits for it later
  // The mapping outlives the closed handle and ends with the last shared pointer, so views into it
  // must not be kept longer.
  return {new std::string_view(static_cast<const char*>(content), size), [](const std::string_view* it) {
            ::munmap(const_cast<char*>(it->data()), it->size());
            delete it;
          }};
}

// A new name is an entry in its folder. Without this, a power cut could bring the old entry back.
static bool sync_folder_of(const std::string& path) {
  const auto folder = std::filesystem::path(path).parent_path().string();
  const int handle = ::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (handle < 0) return false;
  const bool done = ::fsync(handle) == 0;
  ::close(handle);
  return done;
}

bool write_through(const std::string& path, std::string_view content) {
  const int handle = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (handle < 0) return false;
  // write() may take less than it was given, so the rest is offered again. After an error some
  // content is left, which makes the result false.
  while (!content.empty()) {
    const ssize_t written = ::write(handle, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) break;
    content.remove_prefix(size_t(written));
  }
  const bool synced = content.empty() && ::fsync(handle) == 0;
  // Closes first, so that the handle is freed in any case; closing may also report a late write
  // error.
  return ::close(handle) == 0 && synced;
}

// False may also mean that the file has its new name already, but the folder couldn't be synced.
bool rename_through(const std::string& from, const std::string& to) {
  return ::rename(from.c_str(), to.c_str()) == 0 && sync_folder_of(to);
}

}  // namespace engine::system
