#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

// The server's memory. Values only go in as parameters, so none of them can change a question.
class Database {
 public:
  explicit Database(const std::string& file);  // ":memory:" for none

  using Value = std::variant<std::string, int64_t>;
  struct Row {
    std::vector<std::string> values;
    const std::string& text(size_t column) const { return values[column]; }
    int64_t number(size_t column) const { return std::strtoll(values[column].c_str(), nullptr, 10); }
  };
  std::vector<Row> ask(const std::string& sql, const std::vector<Value>& values = {});
  bool tell(const std::string& sql, const std::vector<Value>& values = {});  // whether it could be
  static int failures();  // how much this thread has asked and told in vain

 private:
  bool run(const std::string& sql, const std::vector<Value>&, std::vector<Row>* rows);
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> _base;
};
