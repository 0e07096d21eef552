#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

enum Found { READ, MISSING, BROKEN };  // a broken file is kept aside, never overwritten

struct Files {  // the player's folder, the game's resources, or one in memory; no name leads out of it
  virtual ~Files() = default;
  virtual Found read(const std::string& name, std::string& content) const = 0;
  virtual bool write(const std::string& name, const std::string& content) = 0;  // whole or not at all
  virtual bool remove(const std::string& name) = 0;
  virtual void keep_aside(const std::string& name) = 0;  // whoever can't read it says so
};
std::unique_ptr<Files> files_in(const std::string& folder);
std::unique_ptr<Files> resources_in(const std::string& folder);  // refuses to write
std::unique_ptr<Files> files_in_memory();
std::unique_ptr<Files> sealed(Files&, const std::string& pass_phrase);  // notices any change
std::string sha256(std::string_view content);                           // 64 digits

class Record {  // a JSON object at the program's edge. Each reading has its default and its limits
 public:
  Record();
  static std::optional<Record> read(const std::string& json);  // nothing: damaged, too deep or too large
  std::string written() const;                                 // broken UTF-8 is mended, not refused

  bool has(const char* key) const;
  std::string text(const char* key, const char* otherwise = "", int most = 1000) const;  // characters
  double number(const char* key, double otherwise, double low, double high) const;
  bool flag(const char* key, bool otherwise) const;
  Record record(const char* key) const;  // an empty one when it's missing
  std::vector<Record> list(const char* key, int most = 1000) const;
  std::vector<std::string> texts(const char* key, int most = 1000, int most_characters = 1000) const;
  std::vector<double> numbers(const char* key, int most = 100'000) const;  // finite ones only
  std::vector<std::string> keys() const;

  Record& set(const char* key, const std::string&);
  Record& set(const char* key, const char*);
  Record& set(const char* key, double);
  Record& set(const char* key, int);
  Record& set(const char* key, bool);
  Record& set(const char* key, const Record&);
  Record& set(const char* key, const std::vector<Record>&);
  Record& set(const char* key, const std::vector<std::string>&);
  Record& set(const char* key, const std::vector<double>&);

 private:
  struct Json;  // behind the edge nobody sees it
  std::shared_ptr<Json> _json;
};

}  // namespace engine
