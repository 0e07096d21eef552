/*
 * Masks, prints and keeps what goes over the network. info() and failure() build both the kept
 * payload and the printed line from one masked copy, then pass the entry to keep(), which adds the
 * time and drops the oldest entry beyond the limit. fault_in() serves callers who need a reason
 * for broken JSON without its content.
 */
#include "network/log.h"

#include "network/characters.h"

constexpr size_t MOST_ENTRIES = 100;

constexpr struct {
  const char* word;
  bool is_hidden;  // else its ends are shown, so that two can be told apart
} SECRETS[] = {
    {"token", false},
    {"api_key", false},
    {"password", true},
    {"secret", true},
    {"pin", true},
    {"recovery_code", true},
    {"receipt", true},
    {"receipt_data", true},
    {"signed_transaction_info", true}};

// "abcdefghij" becomes "abc***ij"; six characters or fewer would show nearly all, and become
// "***". It counts characters, not bytes, so none is cut in half. What isn't text is masked in its
// written form.
static std::string masked_text(const Record& value, bool is_hidden) {
  const std::string text =
      value.kind(nullptr) == Record::TEXT ? value.text(nullptr, "", 1 << 20) : value.written();
  const int length = count_characters(text);
  if (is_hidden || length <= 6) return "***";
  return first_characters(text, 3) + "***" + text.substr(first_characters(text, length - 2).size());
}

Record NetworkLog::masked(const Record& value) {
  if (value.kind(nullptr) == Record::LIST) {
    std::vector<Record> all = value.list();
    for (Record& it : all) it = masked(it);
    return Record().set("list", all).value("list");
  }
  if (value.kind(nullptr) != Record::RECORD) return value;
  Record copy;
  for (const std::string& key : value.keys()) {
    // The underscore in front makes whole words match: "auth_token" and "pin" are secrets, "spin"
    // isn't.
    const std::string name = "_" + lower_case(key);
    const Record it = value.value(key.c_str());
    const auto secret = std::ranges::find_if(
        SECRETS, [&](const auto& secret) { return name.ends_with(std::string("_") + secret.word); });
    // Under a secret's key the whole value is masked as one text, even a record or a list;
    // elsewhere the search goes deeper.
    if (secret == std::end(SECRETS))
      copy.set(key.c_str(), masked(it));
    else
      copy.set(key.c_str(), masked_text(it, secret->is_hidden));
  }
  return copy;
}

std::string NetworkLog::fault_in(const std::string& json) {
  const std::string reason = Record::fault_in(json).reason;
  return reason.substr(0, reason.find("; last read"));  // what comes then is quoted
}

void NetworkLog::info(const std::string& endpoint, const std::string& message, const Record& payload) {
  const Record shown = masked(payload);
  keep(
      {.endpoint = endpoint,
       .payload = shown,
       .status = 200,
       .line = format_text("[OrvalisNetwork] [{}] {} | payload={}", endpoint, message, shown.written())});
}

void NetworkLog::failure(
    const std::string& endpoint, const Record& payload, const std::string& reason, int status) {
  const Record shown = masked(payload);
  keep(
      {.is_failure = true,
       .endpoint = endpoint,
       .payload = shown,
       .status = status,
       .line = format_text(
           "[OrvalisNetwork] Falha ao conectar na API no endpoint {}, payload {} (HTTP {}): {}",
           endpoint,
           shown.written(),
           status,
           reason)});
}

void NetworkLog::keep(Entry entry) {
  entry.when = _device.wall_clock();
  // This must come before the move below, which takes the line away.
  log_line(entry.line);
  _recent.push_back(std::move(entry));
  if (_recent.size() > MOST_ENTRIES) _recent.erase(_recent.begin());
}
