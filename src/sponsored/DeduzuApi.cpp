/*
 * Asks the partner's service for an offer and turns the answer into a DeduzuResult. FetchOffer
 * runs the steps in order: the player's address is looked up and kept in cachedIp for later
 * requests, the request is posted, ReadReply sorts the answer by its status code and
 * ParseFirstOffer reads it, and last the logo is loaded. A failure before the logo leaves the
 * result without an offer but with its kind and error filled in, while a missing logo leaves the
 * offer valid.
 */
#include "sponsored/DeduzuApi.h"

#include <arpa/inet.h>

#include "engine/Engine.h"
#include "engine/File.h"
#include "engine/Json.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "engine/PictureSize.h"
#include "platform/Device.h"
#include "platform/Http.h"

static constexpr size_t largestAnswer = 256 << 10, largestLogo = 2 << 20;
static constexpr int widestLogo = 2400;

// The address under which this computer is seen, once it is known.
static PerGame<std::string> cachedIp;

const char* DeduzuResult::ResultName() const {
  static constexpr const char* names[] = {"offer",   "no_offer", "placement_disabled", "invalid", "failed",
                                          "timeout", "offline"};
  // The kind is the index, so the names must stand in the order of the enum. The assertion catches
  // a missing name, not two swapped ones.
  static_assert(std::size(names) == EnumCount(DeduzuResultKind()));
  return names[size_t(kind)];
}

// Says why there is no answer: no network, too late, or a failure.
static void Fail(DeduzuResult& result, const HttpReply& reply, const char* what) {
  // Without its first letter the word matches both "Timeout" and "timeout". A missing network is
  // tested before this, so it counts as offline even if the error speaks of a timeout.
  const bool isLate = reply.status == 0 && reply.error.find("imeout") != std::string::npos;
  result.kind = reply.status == 0 && !HasNetwork() ? DeduzuResultKind::Offline
                : isLate                           ? DeduzuResultKind::Timeout
                                                   : DeduzuResultKind::Failed;
  result.httpCode = reply.status;
  // Only the size of the body goes in, as this text is logged and the body of an ip lookup is the
  // player's address.
  result.error = fmt::format("{}: {} {}, {} bytes", what, reply.status, reply.error, reply.body.size());
}

// Empty if the answer is no address, but for example the page of a hotel's network.
static std::string ReadIp(const std::string& answer) {
  const std::string text = Trim(answer);
  in6_addr parsed;
  const bool isIp = inet_pton(AF_INET, text.c_str(), &parsed) == 1 || inet_pton(AF_INET6, text.c_str(), &parsed) == 1;
  // inet_pton stops at the first zero byte, so a text with one inside could pass on its first part
  // alone.
  return isIp && text.find('\0') == std::string::npos ? text : "";
}

// Reads cachedIp, so FetchOffer must have filled it before.
static std::string WriteRequest(const DeduzuApi::Request& request) {
  return WriteJson(boost::json::object{
      {"placement_id", request.placementId},
      {"user_ip", cachedIp.Get()},
      {"device_type", "android"},
      {"identifiers", boost::json::object{{"app_user_id", request.appUserId}}},
      {"language_code", request.languageCode},
      {"image_size", request.imageSize},
      {"attributes", boost::json::object{{"spender_profile", request.spender ? "spender" : "non_spender"}}}});
}

static void ReadReply(DeduzuResult& result, const HttpReply& reply) {
  // The failure is set first, so a status not named below, such as 500, or a 200 with more than
  // 256 KiB stays Failed and may be tried again.
  Fail(result, reply, "offer");
  if (reply.status == 200 && reply.body.size() <= largestAnswer) {
    result.offer = DeduzuApi::ParseFirstOffer(reply.body);
    result.kind = result.offer ? DeduzuResultKind::Offer : DeduzuResultKind::NoOffer;
  } else if (reply.status == 204) {
    result.kind = DeduzuResultKind::NoOffer;
  } else if (reply.status == 403) {
    result.kind = DeduzuResultKind::PlacementDisabled;
  } else if (reply.status == 422) {
    result.kind = DeduzuResultKind::Invalid;
  }
}

std::shared_ptr<DeduzuOffer> DeduzuApi::ParseFirstOffer(const std::string& text) {
  boost::system::error_code broken;
  const boost::json::value json = boost::json::parse(text, broken);
  if (broken) LogError("[Deduzu] offer answer not readable: {}", broken.message());
  // A broken text leaves json null, which is no object, so it ends here as no offer.
  const boost::json::value* const rewards = json.is_object() ? json.get_object().if_contains("rewards") : nullptr;
  if (!rewards || !rewards->is_array() || rewards->get_array().empty()) return nullptr;
  const auto offer = std::make_shared<DeduzuOffer>();
  try {
    FromJson(*offer, rewards->get_array()[0], JsonPlace("the partner's offer"));
  } catch (const std::exception& problem) {
    LogError("[Deduzu] offer answer not readable: {}", problem.what());
    return nullptr;
  }
  // The claim button opens entry_url and FireImpression calls impression_url, so an offer without
  // either can't be used.
  if (offer->entry_url.empty() || offer->impression_url.empty()) return nullptr;
  offer->fetchedUtc = Time::Utc();
  return offer;
}

// --- The offer's picture

static std::shared_ptr<const Picture> ReadLogo(const std::string& data) {
  const Vec2 size = PictureSize(data);
  // The limits are checked on the downloaded bytes, so an oversized picture is turned down before
  // Picture::Load reads it.
  if (data.size() > largestLogo || size.x < 1 || size.y < 1 || size.x > widestLogo || size.y > widestLogo)
    return nullptr;
  const Path file = Engine::Get().options.data / ("logo-" + Device::NewId());
  if (!ReplaceFile(file, data)) return nullptr;
  Picture picture = Picture::Load(file);
  // The file only serves to hand the data to Picture::Load. It goes before the pixels are looked
  // at, so an unreadable picture leaves none behind.
  DeleteFile(file);
  return picture.pixels.empty() ? nullptr : std::make_shared<const Picture>(std::move(picture));
}

Routine DeduzuApi::FetchOffer(Request request, std::shared_ptr<DeduzuResult> result) {
  if (cachedIp->empty()) {
    const Answer<HttpReply> lookup = HttpGet(request.ipLookupUrl, std::ceil(request.timeoutSeconds));
    co_await lookup.Arrival();
    // An answer that is no address leaves cachedIp empty: this request fails, and the next one
    // looks the address up again.
    if (lookup.Get().IsGood()) cachedIp = ReadIp(lookup.Get().body);
    if (cachedIp->empty()) {
      Fail(*result, lookup.Get(), "ip lookup");
      co_return;
    }
  }
  while (request.baseUrl.ends_with('/')) request.baseUrl.pop_back();
  const Answer<HttpReply> answer =
      HttpPostJson(request.baseUrl + "/v1/rewards", WriteRequest(request), std::ceil(request.timeoutSeconds));
  co_await answer.Arrival();
  ReadReply(*result, answer.Get());
  if (!result->offer || result->offer->creative.rectangle_image_url.empty()) co_return;
  const Answer<HttpReply> logo =
      HttpGet(result->offer->creative.rectangle_image_url, std::ceil(request.timeoutSeconds));
  co_await logo.Arrival();
  if (logo.Get().IsGood()) result->offer->logo = ReadLogo(logo.Get().body);
  if (!result->offer->logo)
    LogWarning("[Deduzu] logo download failed, the card hides the logo box: {} {}, {} bytes", logo.Get().status,
               logo.Get().error, logo.Get().body.size());
}

Routine DeduzuApi::FireImpression(std::string url) {
  if (url.empty()) co_return;
  const Answer<HttpReply> answer = HttpGet(url, 15);
  co_await answer.Arrival();
  if (!answer.Get().IsGood())
    LogWarning("[Deduzu] impression request failed: {} {}", answer.Get().status, answer.Get().error);
}
