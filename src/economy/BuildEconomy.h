#pragma once

class Object;

// The wallet, the timers and what else counts money; made first, since all others pay and earn.
void BuildEconomy(Object& scene);
