#include "offers/GenericOfferIntegrationData.h"

#include "core/ScriptableObjectProvider.h"

namespace Offers {

const GenericOfferIntegrationData& GenericOfferIntegrationData::Get() {
  return ScriptableObjectProvider::Get<GenericOfferIntegrationData>("GenericOfferIntegrationData");
}

void GenericOfferIntegrationData::Load() const {
  for (const GenericOfferSprite& sprite : sprites) GenericOffers::SetSprite(sprite.key, {sprite.icon, sprite.scale});
}

GenericOfferTheme GenericOfferIntegrationData::ThemeOf(const std::string& key) const {
  GenericOfferTheme found;
  for (const GenericOfferTheme& theme : themes) {
    if (theme.key == key) found = theme;
  }
  return found;
}

std::string GenericOfferIntegrationData::IconOfPoints(const std::string& key) const {
  std::string icon = "star";
  for (const BarPointType& type : barPointTypes) {
    if (type.key == key) icon = type.icon;
  }
  return icon;
}

}  // namespace Offers
