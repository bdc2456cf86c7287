#include "store/BuildStore.h"

#include "store/StoreLogicAndController.h"

void BuildStore(Object& scene) { scene.Create<StoreLogicAndController>(); }
