/*
 * Keeps this installation's id and the files sealed with a pass phrase made from it. The id comes
 * first, because the phrase is a hash over it; the vault then puts the id on the disk before it
 * writes anything else. SealedFile numbers the texts of one file so that two threads can write it
 * in any order, and SaveFile adds the ways in which older saves can still be opened.
 */
#include "profile/save_file.h"

#include <mutex>

#include "engine/core/record.h"

// Lies outside the seal, since the pass phrase can't be made without its content.
constexpr const char* DEVICE_ID_FILE = "orvalis_device_id.txt";
// Part of what is hashed into the pass phrase: with another text here, the files sealed so far
// wouldn't open.
constexpr const char* PASS_PHRASE_VERSION = "orvalis-v1.0";

static bool is_known(const std::string& id) {
  return !id.empty() && lower_case(id) != "unknown";
}

// A broken id file is set aside first, while one that holds nothing usable is simply overwritten.
static std::string get_or_create_device_id(Files& files, const Device& device, Random& random) {
  std::string id;
  const Found found = files.read(DEVICE_ID_FILE, id);
  if (found == READ && is_known(trimmed(id))) return trimmed(id);
  if (found == BROKEN) files.keep_aside(DEVICE_ID_FILE);

  const std::string system_id = trimmed(device.unique_id());
  id = format_text(
      "{}_{}_{}",
      is_known(system_id) ? system_id : "android",
      int64_t(device.wall_clock()),
      100'000 + random.pick(900'000));
  files.write(DEVICE_ID_FILE, id);  // if it can't, the vault tries again
  return id;
}

namespace {

// The folder below a vault's seal. It leaves unreadable files alone, since another pass phrase may open them.
// And it writes nothing before the id is on the disk, which may have been full: no later run could read that.
struct Vault : Files {
  Files& files;
  const std::string id;  // from which the pass phrase is made; empty: from none
  std::mutex mutex = {};
  std::unique_ptr<Files> sealed_files = {};
  Vault(Files& files, std::string id) : files(files), id(std::move(id)) {}
  Found read(const std::string& name, std::string& content) const override {
    return files.read(name, content);
  }
  bool write(const std::string& name, const std::string& content) override {
    return id_is_on_disk() && files.write(name, content);
  }
  bool remove(const std::string& name) override { return files.remove(name); }
  void keep_aside(const std::string&) override {}

  // Looks at the disk before each write, so an id file that has gone missing meanwhile is written
  // again. Without an id there is nothing to wait for.
  bool id_is_on_disk() {
    const std::lock_guard lock(mutex);
    std::string text;
    return id.empty() || (files.read(DEVICE_ID_FILE, text) == READ && trimmed(text) == id) ||
           files.write(DEVICE_ID_FILE, id);
  }
};

}  // namespace

std::shared_ptr<Files> vault_in(Files& files, const std::string& pass_phrase, const std::string& id) {
  const auto vault = std::make_shared<Vault>(files, id);
  vault->sealed_files = sealed(*vault, pass_phrase);
  // The pointer leads to the sealed layer but owns the vault, which holds that layer and lies
  // beneath it, so both live equally long.
  return {vault, vault->sealed_files.get()};
}

PhoneIdentity get_or_create_identity(Files& files, const Device& device, Random& random) {
  const std::string id = get_or_create_device_id(files, device, random);
  const std::string pass_phrase = sha256(PASS_PHRASE_VERSION + trimmed(device.unique_id()) + "_" + id);
  return {id, vault_in(files, pass_phrase, id)};
}

// One sealed file

struct SealedFile::Shared {  // with the other thread
  const std::shared_ptr<Files> vault;
  const std::string name;
  std::mutex mutex = {};
  int written = 0;  // the number of the text on the disk
  bool closed = false;

  // If text 2 is written first, `written` is 2, and the late text 1 returns true without touching
  // the file, as something newer is there. After a failure `written` stays as it was, so the same
  // text can be tried again.
  bool write(int number, const std::string& text) {
    const std::lock_guard lock(mutex);
    if (closed) return false;
    if (number < written) return true;
    if (text.empty())
      vault->remove(name);
    else if (!vault->write(name, text))
      return false;
    written = number;
    return true;
  }
};

SealedFile::SealedFile(std::shared_ptr<Files> vault, std::string name)
    : _shared(new Shared{std::move(vault), std::move(name)}) {}

SealedFile::~SealedFile() {
  const std::lock_guard lock(_shared->mutex);
  _shared->closed = true;
}

Found SealedFile::read(std::string& text) const {
  return _shared->vault->read(_shared->name, text);
}

std::function<bool()> SealedFile::writing(std::string text) {
  // The number is given when the text is handed over, not when it is written. The count lies
  // outside the mutex, so only the returned function belongs on another thread.
  const int number = ++_texts;
  return [shared = _shared, number, text = std::move(text)] { return shared->write(number, text); };
}

// The save

SaveFile::SaveFile(Files& files, std::shared_ptr<Files> vault, const std::string& old_pass_phrase)
    : _files(files), _old_pass_phrase(old_pass_phrase), _file(std::move(vault), SAVE_FILE) {}

SaveFile::Content SaveFile::read() {
  Content content;
  const Found found = _file.read(content.text);
  if (found == MISSING) log_line("Nenhum save existente encontrado. Iniciando novo perfil de jogador.");
  if (found != BROKEN) return content;

  content.is_old = true;
  for (const std::string& pass_phrase : {_old_pass_phrase, std::string()})
    if (vault_in(_files, pass_phrase)->read(SAVE_FILE, content.text) == READ) {
      log_line("GlobalGame: Save legado detectado e migrado para chave derivada segura do dispositivo.");
      return content;
    }
  // Sealed bytes can be read as plain text too, so only a text that parses as a record counts as a
  // save.
  if (_files.read(SAVE_FILE, content.text) == READ && Record::read(content.text)) {
    log_line("GlobalGame: Save texto legado migrado para armazenamento criptografado seguro.");
    return content;
  }
  keep_aside();
  return {};
}

void SaveFile::keep_aside() {
  log_line(format_text(
      "Falha ao abrir ou analisar arquivo de save em {}. Iniciando com dados padrão.", SAVE_FILE));
  // Goes past the vault, whose own keep_aside does nothing.
  _files.keep_aside(SAVE_FILE);
}
