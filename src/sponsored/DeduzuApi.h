#pragma once

#include "engine/Enum.h"
#include "engine/Picture.h"
#include "engine/Record.h"
#include "engine/Routine.h"

// The words and the picture of a partner's offer, all of which may be missing.
struct DeduzuCreative {
  std::string rectangle_image_url, logo_background_color, offer_text, description_text, button_text, disclaimer_text,
      exit_text;
  FIELDS(rectangle_image_url, logo_background_color, offer_text, description_text, button_text, disclaimer_text,
         exit_text)
};

struct DeduzuOffer {
  std::string id, entry_url, impression_url;
  DeduzuCreative creative;
  FIELDS(id, entry_url, impression_url, creative)

  std::shared_ptr<const Picture> logo;
  // When it arrived, in seconds since 1970.
  double fetchedUtc = 0;
  bool isTestOffer = false;
};

ENUM(DeduzuResultKind, Offer, NoOffer, PlacementDisabled, Invalid, Failed, Timeout, Offline)

struct DeduzuResult {
  DeduzuResultKind kind = DeduzuResultKind::Failed;
  std::shared_ptr<DeduzuOffer> offer;
  int httpCode = 0;
  std::string error = "no answer";
  // The result's name for analytics.
  const char* ResultName() const;
  // Whether another try may do better.
  bool IsRetryable() const {
    return kind == DeduzuResultKind::Failed || kind == DeduzuResultKind::Timeout || kind == DeduzuResultKind::Offline;
  }
};

// Talks to the partner's service. What comes from there is checked, and what it says of the player stands in no log.
struct DeduzuApi {
  struct Request {
    std::string baseUrl, placementId, appUserId, languageCode, imageSize;
    bool spender = false;
    float timeoutSeconds = 6;
    std::string ipLookupUrl;
  };
  // Ends when the result is there, with its logo if that could be had.
  static Routine FetchOffer(Request request, std::shared_ptr<DeduzuResult> result);
  // The first offer of the answer; none if it lacks one of its addresses.
  static std::shared_ptr<DeduzuOffer> ParseFirstOffer(const std::string& json);
  // Tells the partner that the player has seen the card.
  static Routine FireImpression(std::string url);
};
