#include "platform/Device.h"

#include <spawn.h>
#include <sys/random.h>
#include <sys/utsname.h>
#include <sys/wait.h>

#include "engine/Digest.h"
#include "engine/Engine.h"
#include "engine/File.h"
#include "engine/Log.h"
#include "platform/Journal.h"

static std::string FirstLine(const Path& file) {
  const std::string text = ReadFile(file).value_or("");
  return text.substr(0, text.find('\n'));
}

double Device::SecondsSinceBoot() {
  if (Engine::Get().options.headless) return Time::Utc();
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

int Device::BootNumber() {
  if (Engine::Get().options.headless) return 1;
  static const int number =
      int(std::stoul(Sha256(FirstLine("/proc/sys/kernel/random/boot_id")).substr(0, 7), nullptr, 16));
  return number;
}

std::string Device::Id() { return Sha256("vellumtide " + FirstLine("/etc/machine-id")).substr(0, 32); }

std::string Device::Name() {
  utsname names{};
  uname(&names);
  return names.nodename;
}

std::string Device::Model() {
  const std::string model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  return model.empty() ? "Linux computer" : model;
}

std::string Device::Language() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const std::string_view value = std::getenv(name) ? std::getenv(name) : "";
    if (!value.empty()) return std::string(value.substr(0, value.find('.')));
  }
  return "en";
}

std::string Device::NewId() {
  std::array<uint8_t, 16> bytes;
  if (getrandom(bytes.data(), bytes.size(), 0) != ssize_t(bytes.size()))
    throw std::runtime_error("no random id could be made");
  bytes[6] = uint8_t((bytes[6] & 0x0F) | 0x40);
  bytes[8] = uint8_t((bytes[8] & 0x3F) | 0x80);
  std::string id;
  for (size_t i = 0; i < bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) id += '-';
    fmt::format_to(std::back_inserter(id), "{:02x}", bytes[i]);
  }
  return id;
}

bool Device::Open(const std::string& address) {
  Journal::Add("device", "open", {{"address", address}});
  if (!address.starts_with("https://") && !address.starts_with("mailto:")) {
    LogError("{}: only https and mailto addresses are opened", address);
    return false;
  }
  if (Engine::Get().options.headless) return true;
  std::thread([address] {
    if (!Run({"xdg-open", address})) LogError("{}: nothing opens it", address);
  }).detach();
  return true;
}

bool Device::OpenForeignPage(const std::string& address) {
  const bool isPage = address.starts_with("https://") || address.starts_with("http://");
  Journal::Add("device", "open_foreign_page", {{"is_page", isPage}});
  if (!isPage) {
    LogError("only https and http pages are opened for others");
    return false;
  }
  if (Engine::Get().options.headless) return true;
  std::thread([address] {
    if (!Run({"xdg-open", address})) LogError("nothing opens the page");
  }).detach();
  return true;
}

bool Device::Run(std::vector<std::string> words) {
  std::vector<char*> pointers;
  for (std::string& word : words) pointers.push_back(word.data());
  pointers.push_back(nullptr);
  pid_t process = 0;
  int status = 0;
  return posix_spawnp(&process, pointers[0], nullptr, nullptr, pointers.data(), environ) == 0 &&
         waitpid(process, &status, 0) == process && status == 0;
}
