#include "core/SendMailCrossPlatform.h"

#include "platform/Device.h"

static std::string Escape(std::string_view text, std::string_view plainSigns) {
  std::string escaped;
  for (const char c : text) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                         plainSigns.find(c) != plainSigns.npos;
    escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
  }
  return escaped;
}

std::string SendMailCrossPlatform::MyEscapeURL(std::string_view text) { return Escape(text, "-_.~"); }

// Several addresses have commas between them.
void SendMailCrossPlatform::SendEmail(const std::string& address, const std::string& subject, const std::string& body) {
  Device::Open(
      fmt::format("mailto:{}?subject={}&body={}", Escape(address, "-_.~@,"), MyEscapeURL(subject), MyEscapeURL(body)));
}
