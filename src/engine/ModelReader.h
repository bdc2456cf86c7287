#pragma once

#include "engine/SolidModel.h"

// Adds to the model what a file says, line by line. What can't be understood is thrown, with file and line.
void ReadModel(SolidModel& model, std::string_view text, const std::string& file);
