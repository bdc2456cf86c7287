#include "engine/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

static std::string Hex(const uint8_t* bytes, unsigned size) {
  std::string text;
  for (unsigned i = 0; i < size; ++i) fmt::format_to(std::back_inserter(text), "{:02x}", bytes[i]);
  return text;
}

static std::string Digest(const EVP_MD* kind, std::string_view data) {
  uint8_t bytes[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(data.data(), data.size(), bytes, &size, kind, nullptr))
    throw std::runtime_error("no digest could be made");
  return Hex(bytes, size);
}

std::string Sha256(std::string_view data) { return Digest(EVP_sha256(), data); }
std::string Sha1(std::string_view data) { return Digest(EVP_sha1(), data); }
std::string Md5(std::string_view data) { return Digest(EVP_md5(), data); }

std::string HmacSha256(std::string_view key, std::string_view data) {
  uint8_t bytes[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!HMAC(EVP_sha256(), key.data(), int(key.size()), reinterpret_cast<const uint8_t*>(data.data()), data.size(),
            bytes, &size)) {
    throw std::runtime_error("no digest could be made");
  }
  return Hex(bytes, size);
}

bool IsSameSecret(std::string_view a, std::string_view b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string Base64(std::string_view data) {
  std::string text(4 * ((data.size() + 2) / 3) + 1, '\0');
  const int size = EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                                   reinterpret_cast<const uint8_t*>(data.data()), int(data.size()));
  text.resize(size_t(size));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  std::string data(text.size() / 4 * 3, '\0');
  const int size = EVP_DecodeBlock(reinterpret_cast<uint8_t*>(data.data()),
                                   reinterpret_cast<const uint8_t*>(text.data()), int(text.size()));
  if (size < 0) return {};
  data.resize(size_t(size) - size_t(text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0));
  return data;
}
