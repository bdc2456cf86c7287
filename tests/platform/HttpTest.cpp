#include <gtest/gtest.h>

#include "../LoopbackServer.h"
#include "platform/Http.h"

namespace {

HttpReply WaitFor(Engine& engine, const Answer<HttpReply>& answer) {
  WaitUntil(engine, [&] { return answer.HasCome(); });
  return answer.Get();
}

}  // namespace

TEST(Http, AnswersFailuresAndLimits) {
  Engine engine{{}};
  const std::vector<std::string> replies{
      "HTTP/1.1 500 Oops\r\nContent-Length: 4\r\n\r\nsick", "", "HTTP/1.1 200 OK\r\n\r\n" + std::string(9 << 20, 'x'),
      "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n"};
  const LoopbackServer server(replies.size(), [&](size_t number) { return replies[number]; });
  HttpReply reply = WaitFor(engine, HttpPostJson(server.address + "v1/rewards", R"({"a":1})", 5));
  EXPECT_EQ(reply.status, 500);
  EXPECT_EQ(reply.body, "sick");
  EXPECT_TRUE(server.requests[0].starts_with("POST /v1/rewards HTTP/1.1\r\n"));
  EXPECT_NE(server.requests[0].find("Content-Type: application/json\r\n"), std::string::npos);
  EXPECT_TRUE(server.requests[0].ends_with("\r\n\r\n{\"a\":1}"));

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
