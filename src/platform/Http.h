#pragma once

#include "platform/Answer.h"

struct HttpReply {
  // 0 when no answer came.
  int status = 0;
  // Error pages have a body, too.
  std::string body;
  // Why no answer came: "Timeout was reached".
  std::string error;
  bool IsGood() const { return status >= 200 && status < 300; }
};

// Requests run beside the game and end when nobody keeps their answer any more. Only https, except on this computer. A
// body beyond 8 MB counts as a failure.
Answer<HttpReply> HttpGet(const std::string& address, float timeout);
Answer<HttpReply> HttpPostJson(const std::string& address, std::string json, float timeout);

// Whether a request can go there at all.
bool IsHttpAddress(const std::string& address);

// Whether this computer is connected to anything at all.
bool HasNetwork();
