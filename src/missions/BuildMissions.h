#pragma once

class Object;

// The missions and their screens.
void BuildMissions(Object& scene);
