#pragma once

class Object;

// The chapters and what hangs on them.
void BuildProgression(Object& scene);
