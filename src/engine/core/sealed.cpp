/*
 * Puts encryption between a caller and another store of files. Writing derives or looks up a key,
 * encrypts under a new nonce and passes the finished file on. Reading takes the salt from the
 * file's head, gets the key that belongs to it and gives out the content only if the tag fits.
 * Keys stay in a map by their salts, because deriving one is slow on purpose.
 */
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <mutex>

#include "engine/core/files.h"

namespace engine {
namespace {

// A sealed file: the mark, the salt of its key, a nonce, the content under AES-256-GCM, and its tag. What
// stands before the content is its associated data, with the file's name, so one file can't stand in for
// another.
constexpr std::string_view MARK = "SEALED1\n";
// HEAD is 8 + 16 + 12 = 36 bytes, so a file with empty content has 52.
constexpr size_t SALT = 16, NONCE = 12, TAG = 16, HEAD = MARK.size() + SALT + NONCE;
// This number isn't stored in the file. With another one, files sealed before would get a
// different key and count as broken.
constexpr int ROUNDS = 60'000;  // of PBKDF2: some 20 ms on a desktop

unsigned char* bytes(std::string& text) {
  return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

// An empty result means that the generator failed.
std::string random_bytes(size_t length) {
  std::string drawn(length, 0);
  return RAND_bytes(bytes(drawn), int(length)) == 1 ? drawn : "";
}

class Sealed : public Files {
 public:
  Sealed(Files& files, const std::string& pass_phrase) : _files(files), _pass_phrase(pass_phrase) {}

  // The content is left as it was unless this returns READ. A wrong pass phrase looks just like
  // damage: either way the tag doesn't fit, and the file is kept aside.
  Found read(const std::string& name, std::string& content) const override {
    std::string file;
    const Found found = _files.read(name, file);
    if (found != READ) return found;
    if (decrypted(name, file, content)) return READ;
    _files.keep_aside(name);
    return BROKEN;
  }

  bool write(const std::string& name, const std::string& content) override {
    const std::string file = encrypted(name, content);
    // If encryption fails, the store isn't touched, so what it had under this name stays.
    return !file.empty() && _files.write(name, file);
  }

  // Names aren't encrypted; the store sees them as they are.
  bool remove(const std::string& name) override { return _files.remove(name); }
  void keep_aside(const std::string& name) override { _files.keep_aside(name); }

 private:
  using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

  std::string key(const std::string& salt) const {
    // Held while the key is derived, so that a second thread which needs the same one waits and
    // then finds it.
    const std::lock_guard lock(_mutex);
    std::string& key = _keys[salt];
    if (!key.empty()) return key;
    key.resize(32);
    const int done = PKCS5_PBKDF2_HMAC(
        _pass_phrase.data(),
        int(_pass_phrase.size()),
        bytes(std::string_view(salt)),
        int(salt.size()),
        ROUNDS,
        EVP_sha256(),
        int(key.size()),
        bytes(key));
    if (done == 1) return key;
    // The empty entry has to go, or some_salt() might pick its salt for new files.
    _keys.erase(salt);
    return "";
  }
  // Files are written with the salt of one that was read, so that a run derives a single key.
  std::string some_salt() const {
    // Released before key() locks again, as this mutex can't be locked twice by one thread.
    const std::lock_guard lock(_mutex);
    return _keys.empty() ? random_bytes(SALT) : _keys.begin()->first;
  }

  std::string encrypted(const std::string& name, const std::string& content) const {
    // Many files share one key, so each write draws its own nonce: under GCM, repeating one with
    // the same key would give away the content.
    const std::string salt = some_salt(), nonce = random_bytes(NONCE), key = this->key(salt);
    if (salt.empty() || nonce.empty() || key.empty() || content.size() > (1u << 30)) return "";
    std::string file = std::string(MARK) + salt + nonce;
    // The head has a fixed length, so the name can follow it without a separator.
    const std::string associated = file + name;
    file.resize(HEAD + content.size() + TAG);

    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    // The order is fixed: key and nonce, associated data (no output buffer), content, end, and
    // only then is there a tag. Its place is reckoned from content.size(), since the final call
    // overwrites length.
    const bool done =
        EVP_EncryptInit_ex(
            cipher.get(),
            EVP_aes_256_gcm(),
            nullptr,
            bytes(std::string_view(key)),
            bytes(std::string_view(nonce))) == 1 &&
        EVP_EncryptUpdate(
            cipher.get(), nullptr, &length, bytes(std::string_view(associated)), int(associated.size())) ==
            1 &&
        EVP_EncryptUpdate(
            cipher.get(),
            bytes(file) + HEAD,
            &length,
            bytes(std::string_view(content)),
            int(content.size())) == 1 &&
        EVP_EncryptFinal_ex(cipher.get(), bytes(file) + HEAD + length, &length) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TAG, bytes(file) + HEAD + content.size()) ==
            1;
    return done ? file : "";
  }

  bool decrypted(const std::string& name, std::string& file, std::string& content) const {
    // Must come before the subtraction below, which would wrap around for a file under 52 bytes.
    if (file.size() < HEAD + TAG || file.size() > (1u << 30) || !file.starts_with(MARK)) return false;
    const std::string key = this->key(file.substr(MARK.size(), SALT));
    if (key.empty()) return false;
    const std::string associated = file.substr(0, HEAD) + name;
    const size_t size = file.size() - HEAD - TAG;
    std::string inside(size, 0);

    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    // The tag must be set before the final call, which compares it. Until that succeeds, what was
    // decrypted is unproven, so it stays in a buffer of its own.
    const bool whole =
        EVP_DecryptInit_ex(
            cipher.get(),
            EVP_aes_256_gcm(),
            nullptr,
            bytes(std::string_view(key)),
            bytes(file) + MARK.size() + SALT) == 1 &&
        EVP_DecryptUpdate(
            cipher.get(), nullptr, &length, bytes(std::string_view(associated)), int(associated.size())) ==
            1 &&
        EVP_DecryptUpdate(cipher.get(), bytes(inside), &length, bytes(file) + HEAD, int(size)) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TAG, bytes(file) + HEAD + size) == 1 &&
        EVP_DecryptFinal_ex(cipher.get(), bytes(inside) + length, &length) == 1;
    if (whole) content = std::move(inside);
    return whole;
  }

  Files& _files;
  // Constant, because the keys in the map were derived from it.
  const std::string _pass_phrase;
  mutable std::mutex _mutex;                         // a worker may save while the game reads
  mutable std::map<std::string, std::string> _keys;  // by their salts
};

}  // namespace

// The result holds a reference to the given store, which must outlive it.
std::unique_ptr<Files> sealed(Files& files, const std::string& pass_phrase) {
  return std::make_unique<Sealed>(files, pass_phrase);
}

}  // namespace engine
