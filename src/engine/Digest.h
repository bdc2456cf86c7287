#pragma once

// Lower-case hexadecimal digests.
std::string Sha256(std::string_view data);
std::string Sha1(std::string_view data);
// For comparing missions with those that a server has; nothing calls it yet.
std::string Md5(std::string_view data);
std::string HmacSha256(std::string_view key, std::string_view data);
// Takes equally long wherever the texts differ, so that the time tells nothing of the secret.
bool IsSameSecret(std::string_view a, std::string_view b);

std::string Base64(std::string_view data);
std::optional<std::string> FromBase64(std::string_view text);
