#pragma once

class Object;

// The scene between two chapters.
void BuildPrestigeLoadingScene(Object& scene);

// Nothing of a town is there: in this moment another one takes its place.
void BuildProgressSwitchScene(Object& scene);
