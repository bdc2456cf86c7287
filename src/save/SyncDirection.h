#pragma once

#include "engine/Enum.h"

// Up to the cloud, down from it, or whichever turns out to be right.
ENUM(SyncDirection, ClientToServer, ServerToClient, BiDirectional)
