#include "devtools/Actions.h"
#include "offers/DeduzuManager.h"

static const Actions offers{"Offers", {{"Show a sponsored offer", [] { DeduzuManager::Instance()->ShowTestOffer(); }}}};
