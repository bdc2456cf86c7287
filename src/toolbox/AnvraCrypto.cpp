/*
 * Encrypts with AES-256 in CBC mode and writes the result as Base64; decrypting goes the same way
 * back. Both directions share Run, which derives the key anew from the tuning file on each call,
 * so even a short text costs the full derivation.
 */
#include "toolbox/AnvraCrypto.h"

#include <openssl/evp.h>

#include "engine/Digest.h"
#include "engine/Misspelt.h"

namespace {

struct Settings {
  std::string password, salt;
  FIELDS(password, salt)
};

// The key and, behind it, the value with which the chain of blocks begins.
std::array<uint8_t, 48> DeriveKey() {
  Settings settings;
  LoadAllOf(settings, "tuning/crypto");
  std::array<uint8_t, 48> key;
  // PBKDF2 fills all 48 bytes in one go: the first 32 are the key, the last 16 the starting value.
  // Changing the 10000 rounds makes older texts unreadable, just as a new password would.
  if (PKCS5_PBKDF2_HMAC_SHA1(settings.password.data(), int(settings.password.size()),
                             reinterpret_cast<const uint8_t*>(settings.salt.data()), int(settings.salt.size()), 10000,
                             int(key.size()), key.data()) != 1) {
    throw std::runtime_error("no key can be made");
  }
  return key;
}

std::string Run(std::string_view data, bool encrypts) {
  const std::array<uint8_t, 48> key = DeriveKey();
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes, so 16 bytes become 32; the spare room covers that, and the resize
  // below cuts off what wasn't written.
  std::string out(data.size() + 32, '\0');
  uint8_t* bytes = reinterpret_cast<uint8_t*>(out.data());
  int length = 0, rest = 0;
  if (EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key.data(), key.data() + 32, encrypts) != 1 ||
      EVP_CipherUpdate(cipher.get(), bytes, &length, reinterpret_cast<const uint8_t*>(data.data()), int(data.size())) !=
          1 ||
      EVP_CipherFinal_ex(cipher.get(), bytes + length, &rest) != 1) {
    throw std::invalid_argument("this text wasn't encrypted with these settings");
  }
  out.resize(size_t(length + rest));
  return out;
}

}  // namespace

std::string AnvraCrypto::Encrypt(std::string_view plainText) { return Base64(Run(plainText, true)); }

std::string AnvraCrypto::Decrypt(std::string_view encryptedText) {
  const std::optional<std::string> data = FromBase64(encryptedText);
  if (!data) throw std::invalid_argument("this is no encrypted text");
  return Run(*data, false);
}
