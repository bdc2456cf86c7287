#pragma once

class Object;

void BuildMaterials(Object& scene);
