#pragma once

class Object;

// The game within the game, and the way to it.
void BuildMiniGame(Object& scene);
