#pragma once

#include "engine/Widget.h"

class InfoRow;

// Cuts off what lies beyond its edges.
struct Opening : Widget {
  bool Cuts() const override { return true; }
};

// Writes the text in this size, or as much smaller as it takes to show the line whole in so much room.
void FitText(const Ref<Text>& text, float size, float room);

// Marks the one of several tabs whose page is shown.
void MarkAsChosen(Surface& tab, bool isChosen);

// Something in a window or panel comes or goes only while nobody looks at it, so that no button moves under a finger.
void ShowNextTime(Widget& part, bool isWanted);

// A blue button at the end of a row that leads to what the row tells of.
void AddShowMe(const Ref<InfoRow>& row, const std::string& name, std::function<void()> lead);
