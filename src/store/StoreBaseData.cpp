#include "store/StoreBaseData.h"

void StoreBaseData::Check() const {
  if (m_specialIapDatas.size() != SPECIAL_IAP_COUNT)
    throw WrongValue(fmt::format("{} special purchases, and not {}", m_specialIapDatas.size(), int(SPECIAL_IAP_COUNT)));
  std::set<std::string> ids, products;
  const auto add = [&](const auto& items) {
    for (const BaseStoreItemData& item : items) {
      if (item.id.empty() || item.productId.empty()) throw WrongValue("something without a name or product");
      if (!ids.insert(item.id).second) throw WrongValue(item.id + " is there twice");
      if (!products.insert(item.productId).second) throw WrongValue("two things are sold as " + item.productId);
    }
  };
  add(m_diamondsDatas);
  add(m_bizCashDatas);
  add(m_moonStoneDatas);
  add(m_ticketDatas);
  add(m_specialIapDatas);
}
