#pragma once

#include "tutorials/FTUE_Data.h"

// What there is to see in the third chapter's new quarter: the warehouse, the works and the first building site.
std::vector<FTUE_Data> LearnQuarter();

// What the guide tells about the fourth chapter's new town: its mayor's office and its first house.
std::vector<FTUE_Data> LearnNewTown();
