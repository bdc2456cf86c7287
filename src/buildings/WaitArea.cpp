#include "buildings/WaitArea.h"

#include "map/TownMap.h"

void ConversionFac_WaitArea::Show(int count) {
  constexpr int rows = 2;
  count = std::clamp(count, 0, columns * rows * layers);
  const bool isOneMore = count == int(goods.size()) + 1;
  while (int(goods.size()) > count) {
    goods.back()->Destroy();
    goods.pop_back();
  }
  while (int(goods.size()) < count) {
    const int number = int(goods.size()), column = number % columns, row = number / columns % rows,
              layer = number / columns / rows;
    const Ref<Model> piece = goods.emplace_back(Create<Model>(model));
    piece->object->SetLocalScale(TownMap::houseScale);
    piece->object->SetLocalTurn({0, crooked * (float(number * 67 % 40) / 20 - 1), 0});
    const Vec3 place{(float(column) - float(columns - 1) / 2) * distance, float(layer) * distance * 0.6f,
                     float(row) * distance};
    piece->object->SetLocalPosition(place);
    if (isOneMore) {
      piece->object->SetLocalPosition(place + Vec3{0, 5, 0});
      MoveLocal(piece, place, 0.5f).Ease(Ease::OutBounce);
    }
  }
}
