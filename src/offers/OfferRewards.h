#pragma once

// What offers can give, under the names that their texts use.
void RegisterOfferRewards();
