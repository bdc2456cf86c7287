#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/Engine.h"
#include "platform/Http.h"

namespace {

// Answers each connection on this computer with one text, and keeps what it was asked.
class Server {
 public:
  explicit Server(std::vector<std::string> replies) : listening(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    bind(listening, reinterpret_cast<sockaddr*>(&place), size);
    listen(listening, 8);
    getsockname(listening, reinterpret_cast<sockaddr*>(&place), &size);
    address = fmt::format("http://127.0.0.1:{}/", ntohs(place.sin_port));
    thread = std::thread([this, replies = std::move(replies)] {
      for (const std::string& reply : replies) Serve(reply);
    });
  }
  ~Server() {
    shutdown(listening, SHUT_RDWR);
    thread.join();
    close(listening);
  }

  std::string address;
  std::string request;

 private:
  void Serve(const std::string& reply) {
    const int connection = accept(listening, nullptr, nullptr);
    if (connection < 0) return;
    char buffer[4096];
    const ssize_t count = read(connection, buffer, sizeof buffer);
    request.assign(buffer, size_t(std::max<ssize_t>(count, 0)));
    // Without a reply it waits until the other side gives up.
    if (reply.empty()) (void)!read(connection, buffer, sizeof buffer);
    send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
    close(connection);
  }

  int listening;
  std::thread thread;
};

HttpReply WaitFor(Engine& engine, const Answer<HttpReply>& answer) {
  for (int i = 0; i < 5000 && !answer.HasCome(); ++i) {
    engine.Frame(1.0f / 60);
    usleep(1000);
  }
  return answer.Get();
}

}  // namespace

TEST(Http, AnswersFailuresAndLimits) {
  Engine engine{{}};
  Server server({"HTTP/1.1 500 Oops\r\nContent-Length: 4\r\n\r\nsick", "",
                 "HTTP/1.1 200 OK\r\n\r\n" + std::string(9 << 20, 'x'),
                 "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n"});
  HttpReply reply = WaitFor(engine, HttpPostJson(server.address + "v1/rewards", R"({"a":1})", 5));
  EXPECT_EQ(reply.status, 500);
  EXPECT_EQ(reply.body, "sick");
  EXPECT_TRUE(server.request.starts_with("POST /v1/rewards HTTP/1.1\r\n"));
  EXPECT_NE(server.request.find("Content-Type: application/json\r\n"), std::string::npos);
  EXPECT_TRUE(server.request.ends_with("\r\n\r\n{\"a\":1}"));

  reply = WaitFor(engine, HttpGet(server.address, 0.2f));
  EXPECT_EQ(reply.status, 0);
  EXPECT_NE(reply.error.find("Timeout"), std::string::npos) << reply.error;

  reply = WaitFor(engine, HttpGet(server.address, 5));
  EXPECT_EQ(reply.error, "the answer is too long");
  EXPECT_TRUE(reply.body.empty());

  for (const std::string& address :
       {server.address, std::string("http://example.com/"), std::string("file:///etc/hostname")}) {
    reply = WaitFor(engine, HttpGet(address, 5));
    EXPECT_EQ(reply.status, 0) << address;
    EXPECT_EQ(reply.error, "Unsupported protocol") << address;
  }
}
