#pragma once

class Object;

void BuildOffers(Object& scene);
