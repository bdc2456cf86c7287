#pragma once

class UpgradeLine;

// The player has bought without limit what this line would raise. There is nothing left to buy then: panels and arrows
// leave it out, and missions about it are done.
void MakeEndless(UpgradeLine& line);
bool IsEndless(const UpgradeLine& line);
