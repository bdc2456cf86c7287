#include "core/SendMailCrossPlatform.h"

#include "platform/Device.h"

std::string SendMailCrossPlatform::MyEscapeURL(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                         std::string_view("-_.~").find(c) != std::string_view::npos;
    escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
  }
  return escaped;
}

void SendMailCrossPlatform::SendEmail(const std::string& address, const std::string& subject, const std::string& body) {
  const size_t at = std::min(address.find('@'), address.size());
  Device::Open(fmt::format("mailto:{}@{}?subject={}&body={}", MyEscapeURL(address.substr(0, at)),
                           MyEscapeURL(address.substr(std::min(at + 1, address.size()))), MyEscapeURL(subject),
                           MyEscapeURL(body)));
}
