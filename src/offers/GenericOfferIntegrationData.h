#pragma once

#include "offers/BarModel.h"

namespace Offers {

// How an offer looks: its picture and colour in the town and in its window.
struct GenericOfferTheme {
  std::string key, icon = "gift", color = "purple";
  // The colour of the labels on its bundles.
  std::string badge = "yellow";
  // Its chest gives one thing at each tap, and not all at once.
  bool revealsOneByOne = false;
  // Its badge comes before those of presents.
  bool helpsInNeed = false;
  FIELDS(key, icon, color, badge, revealsOneByOne, helpsInNeed)
};

// A picture under the name by which texts know it.
struct GenericOfferSprite {
  std::string key, icon;
  float scale = 1;
  FIELDS(key, icon, scale)
};

// What designers set for all offers, in content/tuning/GenericOfferIntegrationData.json. Entries without a key count
// for nobody; of two with one key the later counts.
struct GenericOfferIntegrationData {
  std::vector<GenericOfferTheme> themes;
  std::vector<GenericOfferSprite> sprites;
  std::vector<BarPointType> barPointTypes;
  FIELDS(themes, sprites, barPointTypes)

  static const GenericOfferIntegrationData& Get();
  // Tells the offers which pictures, labels and points there are.
  void Load() const;
  // The theme with this key. For an unknown key, how offers without a theme look.
  GenericOfferTheme ThemeOf(const std::string& key) const;
};

}  // namespace Offers
