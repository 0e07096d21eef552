/*
 * Draws secrets and codes from OpenSSL's random bytes, and turns passwords into scrypt hashes that
 * can be checked later. A hash carries its own cost and salt, so a check repeats the same
 * derivation and compares the two keys. A failed draw ends the process, while a failed derivation
 * comes back as an empty string.
 */
#include "server/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cstdlib>
#include <set>
#include <string_view>

#include "engine/core/values.h"

constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-.";
static_assert(LETTERS.size() == 64);

static void draw(unsigned char* bytes, int count) {
  if (RAND_bytes(bytes, count) != 1) std::abort();  // better no server than one whose secrets can be guessed
}

std::string make_secret(int letters) {
  std::string secret(size_t(letters), 0);
  draw(reinterpret_cast<unsigned char*>(secret.data()), letters);
  // 64 divides 256, so each letter stands for exactly four byte values: 8, 72, 136 and 200 all
  // give I. Without the cast, a negative char would index outside LETTERS.
  for (char& letter : secret) letter = LETTERS[uint8_t(letter) % 64];
  return secret;
}

std::string make_code() {
  uint32_t number;
  draw(reinterpret_cast<unsigned char*>(&number), sizeof number);
  const std::string digits = std::to_string(number % 1'000'000);
  // Filled up from the left: 42 becomes 000042.
  return std::string(6 - digits.size(), '0') + digits;
}

static std::string derive(const std::string& password, const std::string& salt, int cost) {
  // scrypt takes about 128 * 8 * cost bytes: 128 MB for a cost of 131072. Twice that cost already
  // goes beyond this limit and fails.
  constexpr uint64_t MOST_MEMORY = 256 << 20;
  std::string key(32, 0);
  const int done = EVP_PBE_scrypt(
      password.data(),
      password.size(),
      reinterpret_cast<const unsigned char*>(salt.data()),
      salt.size(),
      uint64_t(cost),
      8,
      1,
      MOST_MEMORY,
      reinterpret_cast<unsigned char*>(key.data()),
      key.size());
  if (done != 1) return "";
  std::string digits;
  for (const char byte : key)
    for (const int half : {uint8_t(byte) >> 4, byte & 15}) digits += "0123456789abcdef"[half];
  return digits;
}

std::string hash_password(const std::string& password, int cost) {
  const std::string salt = make_secret(16), key = derive(password, salt, cost);
  return key.empty() ? "" : std::to_string(cost) + "$" + salt + "$" + key;
}

std::optional<bool> is_password(const std::string& password, const std::string& hashed) {
  // A missing $ gives npos, and adding 1 makes it 0. With the cost 131072, the salt begins at 7
  // and the key, after 16 letters, at 24.
  const size_t salt = hashed.find('$') + 1, key = hashed.find('$', salt) + 1;
  if (!salt || !key) return false;
  const std::string mine = derive(password, hashed.substr(salt, key - salt - 1), std::atoi(hashed.c_str()));
  // Not false: the password may be right, but it couldn't be checked.
  if (mine.empty()) return {};
  // The sizes come first, because the comparison reads as many bytes from both. It takes equally
  // long wherever they differ.
  return mine.size() == hashed.size() - key &&
         CRYPTO_memcmp(mine.data(), hashed.data() + key, mine.size()) == 0;
}

bool is_soon_guessed(const std::string& password, const std::string& nickname) {
  constexpr std::string_view USUAL[] = {
      "010203", "102030",   "142536",      "147258",   "159753",    "abc",      "abcdef",
      "amor",   "brasil",   "corinthians", "cruzeiro", "deus",      "familia",  "flamengo",
      "gremio", "iloveyou", "jesus",       "mudar",    "palmeiras", "password", "qazwsx",
      "qwe",    "qwer",     "qwerty",      "saopaulo", "senha",     "teste",    "vasco"};
  constexpr std::string_view UP = "012345678901234567890", DOWN = "098765432109876543210";
  const std::string word = lower_case(password), called = lower_case(nickname);
  const auto only = [](bool (*is_one)(char), std::string of) {  // whatever stands between them
    std::erase_if(of, std::not_fn(is_one));
    return of;
  };
  const auto is_letter = [](char it) { return uint8_t(it) >= 'a'; };
  const std::string letters = only(is_letter, word), name = only(is_letter, called);
  const std::string digits = only([](char it) { return it >= '0' && it <= '9'; }, word);
  const bool is_row =
      UP.find(digits) != UP.npos || DOWN.find(digits) != DOWN.npos || std::ranges::count(USUAL, digits);
  // Password123 leaves password and 123, so it counts as usual. With five digits it wouldn't.
  const bool is_usual = (letters == name || std::ranges::count(USUAL, letters)) && digits.size() < 5;
  const bool is_monotonous = std::set<char>(word.begin(), word.end()).size() < 4;
  return (is_row && letters.size() < 4) || is_usual || is_monotonous || word == called;
}
