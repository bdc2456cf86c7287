#include "platform/Http.h"

#include <curl/curl.h>
#include <dlfcn.h>
#include <ifaddrs.h>
#include <net/if.h>

#include "engine/Engine.h"
#include "engine/Log.h"

static constexpr size_t largestBody = 8 << 20;

namespace {

void* Library() {
  static void* const library = dlopen("libcurl.so.4", RTLD_NOW);
  return library;
}

// The library for requests is loaded with the first one: it brings two dozen others, 4 MB in all, and most players
// never need it. Classes that inherit this call its functions as usual.
#define FROM_LIBRARY(name) decltype(&::name) name = reinterpret_cast<decltype(&::name)>(dlsym(Library(), #name))
struct Curl {
  FROM_LIBRARY(curl_easy_cleanup);
  FROM_LIBRARY(curl_easy_getinfo);
  FROM_LIBRARY(curl_easy_init);
  FROM_LIBRARY(curl_easy_setopt);
  FROM_LIBRARY(curl_easy_strerror);
  FROM_LIBRARY(curl_free);
  FROM_LIBRARY(curl_global_init);
  FROM_LIBRARY(curl_multi_add_handle);
  FROM_LIBRARY(curl_multi_cleanup);
  FROM_LIBRARY(curl_multi_info_read);
  FROM_LIBRARY(curl_multi_init);
  FROM_LIBRARY(curl_multi_perform);
  FROM_LIBRARY(curl_multi_remove_handle);
  FROM_LIBRARY(curl_slist_append);
  FROM_LIBRARY(curl_slist_free_all);
  FROM_LIBRARY(curl_url);
  FROM_LIBRARY(curl_url_cleanup);
  FROM_LIBRARY(curl_url_get);
  FROM_LIBRARY(curl_url_set);
};

struct Transfer : Curl {
  explicit Transfer(std::string upload) : upload(std::move(upload)) {}
  ~Transfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }
  Transfer(const Transfer&) = delete;

  CURL* easy = curl_easy_init();
  curl_slist* headers = nullptr;
  std::string upload;
  HttpReply reply;
  Answer<HttpReply> answer;
};

size_t Receive(const char* data, size_t, size_t size, void* reply) {
  std::string& body = static_cast<HttpReply*>(reply)->body;
  if (body.size() + size > largestBody) return 0;
  body.append(data, size);
  return size;
}

// Turns all running transfers a little further each frame; it never waits.
class HttpClient : public Component, Curl {
 public:
  static HttpClient& Instance() {
    static Ref<HttpClient> instance;
    if (!instance) instance = Engine::Get().Process().Create<HttpClient>();
    return *instance;
  }
  HttpClient() : multi(curl_multi_init()) {}
  ~HttpClient() override {
    for (const auto& transfer : transfers) curl_multi_remove_handle(multi, transfer->easy);
    transfers.clear();
    curl_multi_cleanup(multi);
  }

  Answer<HttpReply> Request(const std::string& address, std::string upload, bool isPost, float timeout) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)ready;
    auto transfer = std::make_unique<Transfer>(std::move(upload));
    CURL* easy = transfer->easy;
    const char* protocols = IsOnThisComputer(address) ? "http,https" : "https";
    curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, protocols);
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, long(timeout * 1000));
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXFILESIZE, long(largestBody));
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer->reply);
    // The services want to see no header but the one that says what is sent.
    transfer->headers = curl_slist_append(nullptr, "Accept:");
    if (isPost) {
      transfer->headers = curl_slist_append(transfer->headers, "Content-Type: application/json");
      transfer->headers = curl_slist_append(transfer->headers, "Expect:");
      curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, long(transfer->upload.size()));
      curl_easy_setopt(easy, CURLOPT_POSTFIELDS, transfer->upload.data());
    }
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer->headers);
    curl_multi_add_handle(multi, easy);
    transfers.push_back(std::move(transfer));
    return transfers.back()->answer;
  }

  bool MayAsk(const std::string& address) {
    return PartOf(address, CURLUPART_SCHEME) == "https" || IsOnThisComputer(address);
  }

  void OnFrame() override {
    if (transfers.empty()) return;
    std::erase_if(transfers, [this](const std::unique_ptr<Transfer>& transfer) {
      if (transfer->answer.IsAbandoned()) curl_multi_remove_handle(multi, transfer->easy);
      return transfer->answer.IsAbandoned();
    });
    int running = 0, left = 0;
    curl_multi_perform(multi, &running);
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
    }
  }

 private:
  // A part of the address; empty when it's no address.
  std::string PartOf(const std::string& address, CURLUPart part) {
    CURLU* parts = curl_url();
    char* found = nullptr;
    std::string text;
    if (curl_url_set(parts, CURLUPART_URL, address.c_str(), 0) == CURLUE_OK &&
        curl_url_get(parts, part, &found, 0) == CURLUE_OK)
      text = found;
    curl_free(found);
    curl_url_cleanup(parts);
    return text;
  }
  bool IsOnThisComputer(const std::string& address) {
    const std::string host = PartOf(address, CURLUPART_HOST);
    return host == "localhost" || host == "127.0.0.1" || host == "[::1]";
  }

  void End(CURL* easy, CURLcode result) {
    const auto found =
        std::find_if(transfers.begin(), transfers.end(), [&](const auto& transfer) { return transfer->easy == easy; });
    const std::unique_ptr<Transfer> transfer = std::move(*found);
    transfers.erase(found);
    curl_multi_remove_handle(multi, easy);
    if (result == CURLE_OK) {
      long status = 0;
      curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
      transfer->reply.status = int(status);
    } else {
      const bool isTooLong = result == CURLE_WRITE_ERROR || result == CURLE_FILESIZE_EXCEEDED;
      transfer->reply = {0, {}, isTooLong ? "the answer is too long" : curl_easy_strerror(result)};
    }
    transfer->answer.Give(std::move(transfer->reply));
  }

  CURLM* multi;
  std::vector<std::unique_ptr<Transfer>> transfers;
};

}  // namespace

bool IsHttpAddress(const std::string& address) { return !Library() || HttpClient::Instance().MayAsk(address); }

static Answer<HttpReply> Request(const std::string& address, std::string upload, bool isPost, float timeout) {
  if (Library()) return HttpClient::Instance().Request(address, std::move(upload), isPost, timeout);
  Answer<HttpReply> none;
  none.Give({0, {}, "libcurl is missing"});
  return none;
}

Answer<HttpReply> HttpGet(const std::string& address, float timeout) { return Request(address, {}, false, timeout); }

Answer<HttpReply> HttpPostJson(const std::string& address, std::string json, float timeout) {
  return Request(address, std::move(json), true, timeout);
}

bool HasNetwork() {
  ifaddrs* list = nullptr;
  if (getifaddrs(&list) != 0) return false;
  bool isConnected = false;
  for (const ifaddrs* entry = list; entry; entry = entry->ifa_next) {
    const bool isUp = (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
    const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : 0;
    isConnected |= isUp && (family == AF_INET || family == AF_INET6);
  }
  freeifaddrs(list);
  return isConnected;
}
