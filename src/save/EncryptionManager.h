#pragma once

// The envelope of a save: a tag with the format's version, a digest by which damage is noticed, and the text, scrambled
// so that nobody edits it by accident. It is no lock: the keys are part of the program. They must never change, or no
// save could be read any more.
class EncryptionManager {
 public:
  enum class FileFormat { Invalid, Legacy, Valid };
  // 75 characters stand before the text: tag, digest, separator.
  static constexpr std::string_view IntegrityHeaderPrefix = "VLSAVE|";
  static constexpr std::string_view IntegrityHeaderV2 = "VLSAVE|v2|";

  // The key has ASCII characters only.
  explicit EncryptionManager(std::string key) : key(std::move(key)) {}

  std::string EncryptForFile(std::string data) const;
  // A text without the tag is of the oldest form, which had no digest; a broken one with it is invalid.
  FileFormat TryDecryptFromFile(std::string_view fileContent, std::string& data) const;

  // Combines each 16-bit unit of the text with one of the key; doing it twice gives the text back.
  static void ScrambleOrUnscramble(std::string& text, std::string_view key);
  static std::string ComputeIntegrityHash(std::string_view content);

 private:
  const std::string key;
};
