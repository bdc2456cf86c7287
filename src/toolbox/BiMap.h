#pragma once

// Pairs that can be looked up from either side: every forward key has one reverse key, and the reverse.
template <class TForwardKey, class TReverseKey>
class BiMap {
 public:
  BiMap() = default;
  // Throws when two keys have the same value.
  explicit BiMap(const std::map<TForwardKey, TReverseKey>& pairs) {
    for (const auto& [t1, t2] : pairs) Add(t1, t2);
  }
  // Throws, and changes nothing, when either side is taken.
  void Add(const TForwardKey& t1, const TReverseKey& t2) {
    if (forward.contains(t1)) throw std::invalid_argument("t1");
    if (reverse.contains(t2)) throw std::invalid_argument("t2");
    forward.emplace(t1, t2);
    reverse.emplace(t2, t1);
  }
  // Answers whether the key was there.
  bool Remove(const TForwardKey& key) {
    const auto found = forward.find(key);
    if (found == forward.end()) return false;
    reverse.erase(found->second);
    forward.erase(found);
    return true;
  }
  size_t Count() const { return forward.size(); }
  auto begin() const { return forward.begin(); }
  auto end() const { return forward.end(); }
  const std::map<TForwardKey, TReverseKey>& Forward() const { return forward; }
  const std::map<TReverseKey, TForwardKey>& Reverse() const { return reverse; }

 private:
  std::map<TForwardKey, TReverseKey> forward;
  std::map<TReverseKey, TForwardKey> reverse;
};
