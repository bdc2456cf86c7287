#pragma once

class Object;

// A quiet block of Marrowby to look at.
void BuildStreet(Object& scene);
