#pragma once

class Object;

// The scene between two chapters.
void BuildPrestigeLoadingScene(Object& scene);

// An empty scene. While it is up, another town takes the place of the old one.
void BuildProgressSwitchScene(Object& scene);
