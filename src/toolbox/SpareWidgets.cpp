/*
 * Small behaviours that share no state with each other. Parts with a priority tell the handler on
 * their parent when they are enabled or changed, and it sorts the whole row anew. The banner
 * components hear of a change from the GameManager, read the present state from it and hand that
 * to their own SetRectAsPerBanner(). The others follow a value each frame, show a number as a
 * percentage or run effects by the name of a state.
 */
#include "toolbox/SpareWidgets.h"

#include "core/GameManager.h"
#include "ui/IsometricCameraTouchControl.h"

void PriorityHandler::UpdatePriority() {
  std::vector<Ref<StackPriority>> parts;
  for (const Object* child : object->Children()) {
    if (const Ref<StackPriority> part = child->Find<StackPriority>()) parts.push_back(part);
  }
  std::ranges::stable_sort(parts, {}, [](const Ref<StackPriority>& part) { return part->GetPriority(); });
  // The parts were gathered first, because SetIndex() reorders the children that the loop above
  // walks. Equal priorities keep their present order.
  for (size_t i = 0; i < parts.size(); ++i) parts[i]->object->SetIndex(int(i));
}

void StackPriority::UpdatePriorityValue(int next) {
  priority = next;
  CallUpdatePriority();
}

void StackPriority::CallUpdatePriority() {
  if (const Ref<PriorityHandler> handler = object->Parent()->Find<PriorityHandler>()) handler->UpdatePriority();
}

void StateChangeUtility::DoEffect(const std::string& elementStatus) {
  // The new state is stored before the effects run, so an effect that reports the same state again
  // ends here.
  if (std::exchange(previousState, elementStatus) == elementStatus) return;
  for (const auto& [title, effect] : stateEffectInfo) {
    if (title == elementStatus) effect();
  }
}

void ProgressBarToText::OnCreate() {
  slider = Create<Gauge>();
  slider->Fill();
  text = Create<Text>("", 34);
  text->Bold().Align(0.5f).Fill();
  SetProgress(0);
}

void ProgressBarToText::SetProgress(float part) {
  slider->Set(part);
  text->Set(Format(100 * part, "0") + "%");
}

void StoreButtonHideHack::OnFrame() {
  if (source && destination) destination->SetShown(source->IsShown());
}

void AbstractBannerAdComponent::OnCreate() {
  GameManager::Instance()->m_bannerStateChangeEvent.Add(this, [this] { BannerRefresh(); });
}

void AbstractBannerAdComponent::BannerRefresh() { SetRectAsPerBanner(GameManager::GetBannerState()); }

void BannerAdComponent::SetRectAsPerBanner(const BannerStateInfoArgs& args) {
  const float y = args.isBannerActiveOnScreen ? y_Position_BannerAdAvailable : y_Position_NoAd;
  object->SetLocalPosition({object->LocalPosition().x, y, 0});
}

void BannerAdComponentGameObjectOnOff::SetRectAsPerBanner(const BannerStateInfoArgs& args) {
  if (bannerObject) bannerObject->SetShown(args.isBannerActiveOnScreen);
}

void ScaleCanvasWithZoom::Adjust() {
  const float part = IsometricCameraTouchControl::Instance()->GetCurrentFOV_Percentage();
  // Linear between the limits: from 1 to 2, a part of 0.5 gives 1.5.
  const float scale = minScale + part * (maxScale - minScale);
  if (object->LocalScale().x != scale) object->SetLocalScale(scale);
}

Info_UpgradeTabSlider::Info_UpgradeTabSlider(std::string icon, std::string title, int stepAmount)
    : InfoRow(std::move(icon), std::move(title)), stepAmount(stepAmount) {}

void Info_UpgradeTabSlider::OnCreate() {
  InfoRow::OnCreate();
  slider = actions->Create<Slider>(0.0f, 100.0f);
  slider->SetSize({400, 64});
  sliderValue = actions->Create<Text>("100%", 38);
  sliderValue->Bold().Align(1).SetSize({110, 60});
  // With steps of 2, a drag to 41.3 lands on 42. The step is a divisor, so it must not be 0.
  slider->onChanged.Add(this, [this](float value) {
    // Rounds up to the next step.
    slider->SetQuietly(float(stepAmount) * std::ceil(value / float(stepAmount)));
    ShowValue();
    onChanged.Raise(slider->Get());
  });
  ShowValue();
}

// Takes the percentage as it is, without rounding it to a step.
void Info_UpgradeTabSlider::Set(float percent) {
  slider->SetQuietly(percent);
  ShowValue();
}

void Info_UpgradeTabSlider::ShowValue() { sliderValue->Set(Format(slider->Get(), "0") + "%"); }
