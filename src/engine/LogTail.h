#pragma once

#include "engine/Log.h"

// What a capture has kept since the last time, while other threads may go on logging.
std::vector<LogCapture::Line> TakeLines(LogCapture& capture);
