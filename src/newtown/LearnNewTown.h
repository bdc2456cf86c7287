#pragma once

#include "tutorials/FTUE_Data.h"

// What the guide tells about the fourth chapter's new town: its mayor's office and its first house.
std::vector<FTUE_Data> LearnNewTown();
