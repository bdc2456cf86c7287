#include "platform/Analytics.h"

#include "engine/Engine.h"
#include "platform/Adverts.h"
#include "platform/Journal.h"

static void AddResource(const char* name, const std::string& currency, double amount, const std::string& itemType,
                        const std::string& itemId) {
  Journal::Add("analytics", name,
               {{"currency", currency}, {"amount", amount}, {"item_type", itemType}, {"item_id", itemId}});
}

void Analytics::Design(const std::string& id, std::optional<double> value) {
  Journal::Add("analytics", id, value ? boost::json::object{{"value", *value}} : boost::json::object());
}

void Analytics::Earned(const std::string& currency, double amount, const std::string& itemType,
                       const std::string& itemId) {
  AddResource("source", currency, amount, itemType, itemId);
}

void Analytics::Spent(const std::string& currency, double amount, const std::string& itemType,
                      const std::string& itemId) {
  AddResource("sink", currency, amount, itemType, itemId);
}

void Analytics::Business(const std::string& currency, int cents, const std::string& itemType, const std::string& itemId,
                         const std::string& cartType) {
  Journal::Add("analytics", "business",
               {{"currency", currency},
                {"amount", cents},
                {"item_type", itemType},
                {"item_id", itemId},
                {"cart_type", cartType}});
}

void Analytics::Error(AnalyticsSeverity severity, const std::string& text) {
  Journal::Add("analytics", "error", {{"severity", EnumName(severity)}, {"text", text}});
}

void Analytics::SubscribeToImpressions() {
  Adverts::Get().onShown.Add(&Engine::Get().Process(), [](AdvertUnit unit) {
    Journal::Add("analytics", "impression", {{"unit", EnumName(unit)}});
  });
}

void Analytics::SetDimension(int number, const std::string& value) {
  Journal::Add("analytics", fmt::format("dimension_{:02}", number), {{"value", value}});
}

void Attribution::Send(const std::string& name, const std::string& parameter, const std::string& value) {
  Journal::Add("attribution", name, {{parameter, value}});
}

void CrashReports::SetKey(const std::string& key, const std::string& value) {
  Journal::Add("crash", key, {{"value", value}});
}
void CrashReports::Report(const std::string& problem) { Journal::Add("crash", "exception", {{"text", problem}}); }
