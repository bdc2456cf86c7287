#include "offers/GenericOfferIntegrationData.h"

#include "core/ScriptableObjectProvider.h"

namespace Offers {

const GenericOfferIntegrationData& GenericOfferIntegrationData::Get() {
  return ScriptableObjectProvider::Get<GenericOfferIntegrationData>("GenericOfferIntegrationData");
}

void GenericOfferIntegrationData::Load() const {
  for (const GenericOfferTheme& theme : themes) GenericOffers::SetBadge(theme.key, theme.badge);
  for (const GenericOfferSprite& sprite : sprites) GenericOffers::SetSprite(sprite.key, {sprite.icon, sprite.scale});
  for (const BarPointType& type : barPointTypes) GenericOffers::SetBarPointType(type.key, type.icon);
}

GenericOfferTheme GenericOfferIntegrationData::ThemeOf(const std::string& key) const {
  GenericOfferTheme found;
  for (const GenericOfferTheme& theme : themes) {
    if (theme.key == key) found = theme;
  }
  return found;
}

}  // namespace Offers
