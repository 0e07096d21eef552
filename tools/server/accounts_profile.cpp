#include "catalogue/currency_packs.h"
#include "engine/core/files.h"
#include "profile/server_profile.h"
#include "server/accounts.h"

// What a player has earned and bought. The game's own reader and writer of profiles serve here, too.

constexpr int MOST_OF_A_RECEIPT = 200'000;
constexpr size_t MOST_OF_A_PROFILE = 16 << 10;  // or each question about it would take long. It has 4 KB

using Lock = std::lock_guard<std::recursive_mutex>;

// What is the phone's and not the player's, or what the phone says nothing of.
static bool is_kept_back(const std::string& key) {
  constexpr std::string_view KEYS[] = {
      "secondary_character",
      "server_copy",
      "other_accounts",
      "active_online_room_id",
      "active_online_room_ts",
      "game_day_correction",
      "opponent_target_level",
      "match_rule_mode",
      "bgm_volume_percent",
      "sfx_volume_percent",
      "battery_saver_mode",
      "credited_receipts",
      "claimed_match",
      "claimed_turn"};
  return std::ranges::count(KEYS, key);
}

static int revision_of(const Record& profile) {
  return int(profile.number("revision", 0, 0, MOST_OF_ANYTHING));
}

ServerAnswer Accounts::sync(const Record& question, const Asker& asker) {
  const ServerProfile theirs = read_server_profile(question);
  const Lock lock(_mutex);
  const Visitor visitor = find(asker.token, asker.now);
  const auto row = visitor.player ? find_account("id", visitor.player->id) : std::nullopt;
  if (!row) return refuse(503, "Sua sessão acabou de mudar. Tente de novo.");  // then he hears why
  const auto stored = Record::read(row->profile);
  Record answer = Record().set("server_date_key", Date(asker.today).key());
  // It has been on its way for long, or this phone doesn't know yet what else has happened.
  const int revision = revision_of(stored.value_or(Record()));
  if (stored && theirs.revision && theirs.revision != revision)
    return {200, answer.set("profile", *stored).set("changed_nothing", true)};
  Profile profile = stored ? read_profile(*stored) : Profile();

  // More is believed. Less only if somebody has spent it, or this phone has merely not heard of it yet.
  const auto numbers = theirs.numbers(profile.progress());
  const bool may_lower[] = {
      question.flag("allow_currency_spend", false),
      question.flag("allow_currency_spend", false),
      question.flag("allow_xp_penalty", false),
      question.flag("allow_xp_penalty", false)};
  for (int i = 0; i < 4; ++i)
    if (numbers[i] && (!stored || may_lower[i] || *numbers[i] > profile.numbers[i]))
      profile.numbers[i] = *numbers[i];
  profile.missions.update_day(theirs.missions.day.today.value_or(Date(asker.today)));
  merge_choices(profile, theirs, 0);

  const Record all = written(profile);
  Record record;
  for (const std::string& key : all.keys())
    if (!is_kept_back(key)) record.set(key.c_str(), all.value(key.c_str()));
  record.set("revision", revision + 1);
  const std::string text = record.written();
  if (text.size() > MOST_OF_A_PROFILE) return refuse(413, "Este perfil é grande demais.");
  if (!_database->tell("UPDATE players SET profile = ? WHERE id = ?", {text, row->id}))
    return refuse(503, "O servidor não conseguiu guardar seu progresso. Ele continua neste aparelho.");
  return {200, answer.set("profile", record)};
}

// A receipt pays once, whoever brings it. Asked again, it names the same amounts beside the true balances.
// It's known by the first of those keys that a store has filled in.
ServerAnswer Accounts::verify_purchase(
    const std::string& store, Keys keys, const Record& question, const Asker& asker) {
  if (!_accepts_test_receipts) return refuse(501, "Este servidor não vende nada.");
  const std::string product = question.text("product_id");
  const std::optional<CurrencyPackId> pack = CurrencyPackId::named(product);
  if (!pack) return refuse(404, "Este pacote não existe.");
  const int gold = (*pack)->currency == Currency::GOLD ? (*pack)->total() : 0;
  const int gems = (*pack)->total() - gold;
  std::string receipt;
  for (const char* key : keys)
    if (receipt.empty()) receipt = question.text(key, "", MOST_OF_A_RECEIPT);
  if (receipt.empty()) return refuse(422, "Falta o recibo desta compra.");

  const Lock lock(_mutex);
  const Visitor visitor = find(asker.token, asker.now);
  const auto row = visitor.player ? find_account("id", visitor.player->id) : std::nullopt;
  const auto stored = row ? Record::read(row->profile) : std::nullopt;
  if (!stored) return refuse(503, "O servidor ainda não conhece este perfil.");
  Record profile = *stored;
  const std::string key = sha256(store + receipt);
  if (_database->ask("SELECT product FROM receipts WHERE receipt = ?", {key}).empty()) {
    profile.set("coins", profile.number("coins", 0, 0, MOST_OF_ANYTHING) + gold);
    profile.set("gems", profile.number("gems", 0, 0, MOST_OF_ANYTHING) + gems);
    profile.set("revision", revision_of(profile) + 1);
    const bool is_paid =
        _database->tell("BEGIN") &&
        _database->tell(
            "INSERT INTO receipts VALUES (?, ?, ?, ?)", {key, row->id, product, int64_t(asker.now)}) &&
        _database->tell("UPDATE players SET profile = ? WHERE id = ?", {profile.written(), row->id}) &&
        _database->tell("COMMIT");
    if (!is_paid) _database->tell("ROLLBACK");
    if (!is_paid) return refuse(503, "O servidor não conseguiu guardar a compra. Tente de novo.");
  }
  return {
      200,
      Record().set("verified", true).set("gold_added", gold).set("gems_added", gems).set("profile", profile)};
}
