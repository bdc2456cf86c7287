#include "buildings/FactoryVisualUpgrade.h"

#include "engine/Particles.h"

void FactoryVisualUpgrade::InitVisual(int level) {
  shown = size_t(std::count_if(levels.begin(), levels.end(), [level](int needed) { return needed <= level; }));
  for (size_t i = 0; i < levels.size(); ++i) Part(i).SetShown(i < shown);
}

void FactoryVisualUpgrade::SetFactoryUpgrade(int level) {
  for (; shown < levels.size() && levels[shown] <= level; ++shown) {
    ModelPart part = Part(shown);
    part.SetShown(true);
    Animate(this, 40, 0, 0.35f,
            [part](float height) mutable {
              part.SetOffset({0, height, 0});
            })
        .Ease(Ease::OutBounce)
        .Then([part] {
          // The dust rises in front of the part: behind it nobody would see it.
          const Box box = part.Bounds();
          Puff("dust", {box.Center().x, box.min.y, box.min.z}, 2);
        });
  }
}
