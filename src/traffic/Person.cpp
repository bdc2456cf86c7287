#include "traffic/Person.h"

#include "engine/Camera.h"
#include "map/TownMap.h"

void Person::OnCreate() {
  object->SetLocalScale(TownMap::personScale);
  model = Add<Model>(modelName);
  FindLimbs();
  follower = Add<Follower>(5);
  SetBag(false);
  const char* shirts[] = {"#5AADE0", "#E2625C", "#F4A355", "#A58ADB", "#5DBB72", "#FFCC4D", "#3FA796"};
  const char* trousers[] = {"#55607F", "#7A5A48", "#454B60", "#6E7D54"};
  const char* skins[] = {"#F1C3A0", "#D9A07A", "#A56E4C", "#7A4E36"};
  const char* hairs[] = {"#6A4530", "#2F2B33", "#C98B4A", "#E0D9C8", "#8A3F32"};
  const auto pick = [this](auto& colors, int step) {
    return *Color::Parse(colors[size_t(look * step) % std::size(colors)]);
  };
  model->SetPaint("shirt", pick(shirts, 3));
  model->SetPaint("trousers", pick(trousers, 5));
  model->SetPaint("skin", pick(skins, 7));
  model->SetPaint("hair", pick(hairs, 11));
  lastPosition = object->LocalPosition();
}

void Person::FindLimbs() {
  arms = {model->Part("arm_left"), model->Part("arm_right")};
  legs = {model->Part("leg_left"), model->Part("leg_right")};
}

void Person::SetBag(bool carries) {
  hasBag = carries;
  model->Part("bag").SetShown(carries);
}

void Person::ChooseDetail() {
  static constexpr float farFrom = 68;
  const Ref<Camera> camera = Camera::Active();
  if (!camera || isFar == (camera->size > farFrom)) return;
  isFar = !isFar;
  model->SetModel(isFar ? "person_far" : modelName);
  FindLimbs();
  SetBag(hasBag);
  if (heldArms) SetArms(*heldArms, 0);
}

void Person::SetArms(float forward, float aside) {
  arms[0].SetTurn({forward, 0, -aside});
  arms[1].SetTurn({forward, 0, aside});
}

void Person::HoldArms(float forward) {
  heldArms = forward;
  SetArms(forward, 0);
}

void Person::ThrowBag() {
  gesture = Animate(this, 0, 1, 1, [this](float part) {
    const float lift = Clamp01(part * 2), flight = Clamp01(part * 2 - 1);
    SetArms(-110 * lift * (1 - flight), 0);
    model->Part("bag").SetOffset({0, lift * 0.5f + flight * (0.6f - flight), flight * 0.8f});
  });
  gesture.Ease(Ease::InOutSine).Then([this] {
    SetBag(false);
    model->Part("bag").SetOffset({});
  });
}

void Person::Wave() {
  gesture = Animate(this, 0, 1, 1.4f, [this](float part) {
    SetArms(0, (140 + 25 * std::sin(part * 20)) * std::min(1.0f, 5 * std::min(part, 1 - part)));
  });
  gesture.Ease(Ease::Linear);
}

// Legs and arms swing as far as the figure really goes.
void Person::OnSeen() {
  ChooseDetail();
  const Vec3 place = object->LocalPosition();
  const float way = (place - std::exchange(lastPosition, place)).Length();
  if (std::exchange(stride, way > 0 ? stride + way * 1.9f : 0) == 0 && stride == 0) return;
  const float swing = std::sin(stride) * 32;
  for (const int side : {0, 1}) {
    const float forward = side == 0 ? swing : -swing;
    legs[size_t(side)].SetTurn({forward, 0, 0});
    if (!heldArms && !gesture.IsRunning()) arms[size_t(side)].SetTurn({-forward * 0.8f, 0, 0});
  }
}
