#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/values.h"

namespace engine {

// A JSON value at the program's edge: a save, a map, a server's message. Behind the edge nobody sees it. Each
// reading has its default and its limits, and a value of the wrong kind counts as missing. Without a key
// (nullptr) the value itself is asked, such as a text that stands in a list.
class Record {
 public:
  enum Kind { NOTHING, TEXT, NUMBER, FLAG, LIST, RECORD };

  Record();                                                    // an empty one
  static std::optional<Record> read(const std::string& json);  // nothing: damaged, too deep or too large
  std::string written() const;                                 // broken letters are replaced, not refused

  struct Fault {
    int line;
    std::string reason;
  };
  static Fault fault_in(const std::string& json);  // for a log: why read() gives nothing

  Kind kind(const char* key) const;
  bool has(const char* key) const { return kind(key) != NOTHING; }
  std::vector<std::string> keys() const;
  bool is(const Record& it) const { return _json == it._json; }  // the same, and not merely alike

  std::string text(const char* key, const char* otherwise = "", int most = 1000) const;  // characters
  double number(const char* key, double otherwise, double low, double high) const;  // held within the limits
  bool flag(const char* key, bool otherwise) const;
  Record record(const char* key) const;
  Record value(const char* key) const;  // of any kind; one that is missing is an empty record
  std::vector<Record> list(const char* key = nullptr, int most = 1000) const;  // of whatever kind
  std::vector<std::string> texts(
      const char* key = nullptr, int most = 1000, int most_characters = 1000) const;
  std::vector<double> numbers(const char* key = nullptr, int most = 1000) const;

  Record& set(const char* key, const std::string&);
  Record& set(const char* key, const char*);
  Record& set(const char* key, double);
  Record& set(const char* key, int);
  Record& set(const char* key, bool);
  Record& set(const char* key, Record);
  Record& set(const char* key, std::vector<Record>);
  Record& set(const char* key, const std::vector<std::string>&);
  Record& set(const char* key, const std::vector<double>&);
  Record& set(const char* key, const std::vector<bool>&);

 private:
  template <class Value>
  Record& put(const char* key, Value value);
  std::shared_ptr<void> _json;  // shared with the records that were read from it, and copied before a change
};

}  // namespace engine
