/*
 * Packs the text of a save for the disk and unpacks it again. EncryptForFile scrambles first and
 * takes the digest of the scrambled text, so TryDecryptFromFile can compare digests before it
 * unscrambles. Both use the same scrambling, as a second exclusive or with the same key undoes the
 * first. The text must be valid UTF-8 and the key must not be empty.
 */
#include "save/EncryptionManager.h"

#include "engine/Digest.h"

static constexpr std::string_view integrityKey = "Mq7/xT2vRb9Kc4LwZn0Hf/8sYp3JdGu6Ae1Xo5Vi/W";
static_assert(integrityKey.size() == 42);
// 10 characters of tag, 64 of digest and one separator.
static constexpr size_t headerLength = 75;

// In UTF-8 a unit's lowest seven bits are those of its last byte and the lowest of the byte before. The key touches no
// others, so every character keeps its length and its place.
void EncryptionManager::ScrambleOrUnscramble(std::string& text, std::string_view key) {
  size_t unit = 0;
  const auto next = [&] {
    const uint8_t code = uint8_t(key[unit]);
    unit = unit + 1 == key.size() ? 0 : unit + 1;
    return code;
  };
  // Six bits go into the last byte and the seventh into the one before: code 65 flips the lowest
  // bit of both.
  const auto combine = [&](size_t last, uint8_t code) {
    text[last] = char(text[last] ^ (code & 0x3F));
    text[last - 1] = char(text[last - 1] ^ (code >> 6));
  };
  for (size_t i = 0; i < text.size();) {
    const uint8_t first = uint8_t(text[i]);
    const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // A character cut off at the end stays as it is. Lengths don't change, so the second pass
    // stops at the same place.
    if (i + length > text.size()) return;
    if (length == 1) {
      text[i] = char(text[i] ^ next());
    } else if (length < 4) {
      combine(i + length - 1, next());
    } else {
      // Beyond 16 bits a character is two units of ten bits each, above 0x10000.
      uint32_t code =
          uint32_t(first & 7) << 18 | (text[i + 1] & 0x3F) << 12 | (text[i + 2] & 0x3F) << 6 | (text[i + 3] & 0x3F);
      // Taken in a statement of its own, because two calls within one expression could run in
      // either order and swap the key's units.
      const uint32_t high = next();
      code = ((code - 0x10000) ^ (high << 10 | next())) + 0x10000;
      text[i] = char(0xF0 | code >> 18);
      for (int place = 1; place < 4; ++place) text[i + size_t(place)] = char(0x80 | (code >> (18 - 6 * place) & 0x3F));
    }
    i += length;
  }
}

std::string EncryptionManager::ComputeIntegrityHash(std::string_view content) {
  return HmacSha256(integrityKey, std::string(IntegrityHeaderV2).append(content));
}

std::string EncryptionManager::EncryptForFile(std::string data) const {
  ScrambleOrUnscramble(data, key);
  return fmt::format("{}{}|{}", IntegrityHeaderV2, ComputeIntegrityHash(data), data);
}

EncryptionManager::FileFormat EncryptionManager::TryDecryptFromFile(std::string_view content, std::string& data) const {
  // Emptied first, so an invalid file leaves no text behind.
  data.clear();
  if (content.empty()) return FileFormat::Invalid;
  // A tag with another version isn't legacy: it fails the test for the full tag below and is
  // invalid.
  const bool isLegacy = !content.starts_with(IntegrityHeaderPrefix);
  if (!isLegacy) {
    if (!content.starts_with(IntegrityHeaderV2) || content.size() < headerLength || content[headerLength - 1] != '|') {
      return FileFormat::Invalid;
    }
    const std::string_view digest = content.substr(IntegrityHeaderV2.size(), 64);
    content.remove_prefix(headerLength);
    if (!IsSameSecret(digest, ComputeIntegrityHash(content))) return FileFormat::Invalid;
  }
  data = content;
  ScrambleOrUnscramble(data, key);
  return isLegacy ? FileFormat::Legacy : FileFormat::Valid;
}
