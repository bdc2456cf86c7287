#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/Engine.h"

// Answers so many connections on this computer, one after the other, and keeps what it was asked.
class LoopbackServer {
 public:
  LoopbackServer(size_t count, std::function<std::string(size_t number)> answer)
      : listening(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    bind(listening, reinterpret_cast<sockaddr*>(&place), size);
    listen(listening, 8);
    getsockname(listening, reinterpret_cast<sockaddr*>(&place), &size);
    address = fmt::format("http://127.0.0.1:{}/", ntohs(place.sin_port));
    thread = std::thread([this, count, answer = std::move(answer)] {
      for (size_t i = 0; i < count; ++i) Serve([&] { return answer(i); });
    });
  }
  ~LoopbackServer() {
    shutdown(listening, SHUT_RDWR);
    thread.join();
    close(listening);
  }

  std::string address;
  std::vector<std::string> requests;

 private:
  void Serve(const std::function<std::string()>& answer) {
    const int connection = accept(listening, nullptr, nullptr);
    if (connection < 0) return;
    char buffer[4096];
    requests.emplace_back(buffer, size_t(std::max<ssize_t>(0, read(connection, buffer, sizeof buffer))));
    const std::string reply = answer();
    // Without a reply it waits until the other side gives up.
    if (reply.empty()) (void)!read(connection, buffer, sizeof buffer);
    send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
    close(connection);
  }

  int listening;
  std::thread thread;
};

// Runs the engine in real time until it is over, as other programs don't follow the game's clock.
inline void WaitUntil(Engine& engine, const std::function<bool()>& isOver) {
  for (int i = 0; i < 5000 && !isOver(); ++i) {
    engine.Frame(1.0f / 60);
    usleep(1000);
  }
}
