#pragma once

#include "engine/Enum.h"

// Up to the cloud, down from it, or as it turns out.
ENUM(SyncDirection, ClientToServer, ServerToClient, BiDirectional)
