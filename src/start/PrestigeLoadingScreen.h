#pragma once

class Object;

// The scene between two chapters.
void BuildPrestigeLoadingScene(Object& scene);
