#pragma once

class Object;

// The scene in which the game is played, for every chapter.
void BuildGameScene(Object& scene);
