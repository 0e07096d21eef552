#pragma once

#include "engine/core/device.h"
#include "engine/core/record.h"

// What went over the network, for whoever looks for a fault: each line is printed, and the last hundred are
// kept. No secret gets in. Players never see any of it.
class NetworkLog {
 public:
  explicit NetworkLog(const Device& device) : _device(device) {}

  struct Entry {
    double when = 0;  // seconds since 1970
    bool is_failure = false;
    std::string endpoint;
    Record payload;  // masked
    int status = 0;
    std::string line;
  };
  void info(const std::string& endpoint, const std::string& message, const Record& payload = {});
  void failure(const std::string& endpoint, const Record& payload, const std::string& reason, int status = 0);
  const std::vector<Entry>& recent() const { return _recent; }

  static Record masked(const Record&);                   // a copy without secrets
  static std::string fault_in(const std::string& json);  // and nothing of what it says

 private:
  void keep(Entry);

  const Device& _device;
  std::vector<Entry> _recent;  // the oldest first
};
