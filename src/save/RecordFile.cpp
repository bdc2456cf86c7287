/*
 * Carries one record's text between its side file and the callers, plain or scrambled as the
 * config says. Read takes its text from ReadText, so parsing happens after unscrambling.
 */
#include "save/RecordFile.h"

bool RecordFile::Exists() const { return AppStatic::DataSystem().ReadSideFile(config.fileName).has_value(); }

std::optional<std::string> RecordFile::ReadText() const {
  std::optional<std::string> text = AppStatic::DataSystem().ReadSideFile(config.fileName);
  if (text && !config.scrambleKey.empty()) EncryptionManager::ScrambleOrUnscramble(*text, config.scrambleKey);
  return text;
}

boost::json::value RecordFile::Read() const {
  const std::optional<std::string> text = ReadText();
  return text ? ParseJson(*text, config.fileName) : boost::json::value();
}

void RecordFile::Write(std::string json) const {
  // The same call scrambles here and unscrambles in ReadText, so both must use the same key. It
  // changes the by-value copy.
  if (!config.scrambleKey.empty()) EncryptionManager::ScrambleOrUnscramble(json, config.scrambleKey);
  AppStatic::DataSystem().WriteSideFile(config.fileName, std::move(json));
}

void RecordFile::SetAside(const std::exception& problem) const {
  LogError("{} can't be read and is kept as {}.rejected: {}", config.fileName, config.fileName, problem.what());
  AppStatic::DataSystem().SetSideFileAside(config.fileName);
}
