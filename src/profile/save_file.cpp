#include "profile/save_file.h"

#include <mutex>

#include "engine/core/record.h"

constexpr const char* DEVICE_ID_FILE = "orvalis_device_id.txt";

static bool is_known(const std::string& id) {
  return !id.empty() && lower_case(id) != "unknown";
}

std::string get_or_create_device_id(Files& files, const Device& device, Random& random) {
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
  files.write(DEVICE_ID_FILE, id);  // if it can't, the id holds for this run
  return id;
}

namespace {

// One may try several pass phrases on a file before it counts as unreadable.
struct NeverAside : Files {
  Files& files;
  explicit NeverAside(Files& files) : files(files) {}
  Found read(const std::string& name, std::string& content) const override {
    return files.read(name, content);
  }
  bool write(const std::string& name, const std::string& content) override {
    return files.write(name, content);
  }
  bool remove(const std::string& name) override { return files.remove(name); }
  void keep_aside(const std::string&) override {}
};

}  // namespace

struct SaveFile::Desk {  // shared with the other thread
  NeverAside files;
  const std::unique_ptr<Files> sealed_files;
  std::mutex mutex = {};
  int written = 0;  // the newest text that stands
  bool closed = false;

  Desk(Files& files, const std::string& pass_phrase)
      : files(files), sealed_files(sealed(this->files, pass_phrase)) {}

  bool write(int number, const std::string& text) {
    const std::lock_guard lock(mutex);
    if (closed) return false;
    if (number < written) return true;
    if (!sealed_files->write(SAVE_FILE, text)) return false;
    written = number;
    return true;
  }
};

SaveFile::SaveFile(Files& files, const std::string& pass_phrase, const std::string& old_pass_phrase)
    : _old_pass_phrase(old_pass_phrase), _desk(std::make_shared<Desk>(files, pass_phrase)) {}

SaveFile::~SaveFile() {
  const std::lock_guard lock(_desk->mutex);
  _desk->closed = true;
}

SaveFile::Content SaveFile::read() {
  Content content;
  const Found found = _desk->sealed_files->read(SAVE_FILE, content.text);
  if (found == MISSING) log_line("Nenhum save existente encontrado. Iniciando novo perfil de jogador.");
  if (found != BROKEN) return content;

  content.is_old = true;
  for (const std::string& pass_phrase : {_old_pass_phrase, std::string()})
    if (sealed(_desk->files, pass_phrase)->read(SAVE_FILE, content.text) == READ) {
      log_line("GlobalGame: Save legado detectado e migrado para chave derivada segura do dispositivo.");
      return content;
    }
  if (_desk->files.read(SAVE_FILE, content.text) == READ && Record::read(content.text)) {
    log_line("GlobalGame: Save texto legado migrado para armazenamento criptografado seguro.");
    return content;
  }
  keep_aside();
  return {};
}

void SaveFile::keep_aside() {
  log_line(format_text(
      "Falha ao abrir ou analisar arquivo de save em {}. Iniciando com dados padrão.", SAVE_FILE));
  _desk->files.files.keep_aside(SAVE_FILE);
}

std::function<bool()> SaveFile::writing(std::string text) {
  return [desk = _desk, number = ++_texts, text = std::move(text)] { return desk->write(number, text); };
}
