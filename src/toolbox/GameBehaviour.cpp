/*
 * Runs the entry of the current chapter level: callback first, then showing, then hiding, so an
 * object in both lists ends hidden.
 */
#include "toolbox/GameBehaviour.h"

void OnGameManagerInitCallback::Data::Execute() const {
  if (callback) callback();
  for (const Ref<Object>& object : enableList) object->Show();
  for (const Ref<Object>& object : disableList) object->Hide();
}

void OnGameManagerInitCallback::OnGameInitialized() {
  const auto found = chapters.find(PrestigeHandler::CurrentPrestigeLevel());
  if (found != chapters.end()) found->second.Execute();
}
