/*
 * Feeds any bytes to the reader of records, and traps if it refuses them without a reason or can't
 * read back what it has written.
 */
#include "engine/core/record.h"

// Follows records at most five levels below the first, asking for each key as every kind of value.
static void ask(const Record& record, int depth) {
  for (const std::string& key : record.keys()) {
    record.text(key.c_str(), "", 10);
    record.number(key.c_str(), 0, -1, 1);
    record.numbers(key.c_str());
    record.texts(key.c_str());
    if (depth < 5) ask(record.record(key.c_str()), depth + 1);
    for (const Record& it : record.list(key.c_str(), 3)) it.numbers();
  }
}

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size) {
  const std::string json(reinterpret_cast<const char*>(data), size);
  const auto record = Record::read(json);
  if (!record) {
    if (Record::fault_in(json).reason.empty()) __builtin_trap();
    return 0;
  }
  ask(*record, 0);
  if (!Record::read(record->written())) __builtin_trap();
  return 0;
}
