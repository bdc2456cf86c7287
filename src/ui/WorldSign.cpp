#include "ui/WorldSign.h"

void WorldSign::Show(const Ref<Component>& above, bool isShown) {
  if (!pin && !isShown) return;
  if (!pin) {
    pin = Ui::Root(Layer::Pins).Create<Pin>(above, Vec3{0, height, 0}, 140);
    pin->object->name = icon + " sign";
    pin->SetSize({size, size});
    pin->Create<Image>(icon)->Fill();
  }
  pin->SetShown(isShown);
}
