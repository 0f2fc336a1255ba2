#include "servers/ledger.h"
#include "platform/values/members.h"

namespace server {

json::value& Ledger::Touch(std::string_view key)
{
    json::value* value = values_.if_contains(key);
    if (std::ranges::find(touched_, key, &Change::key) == touched_.end()) {
        touched_.push_back({ std::string(key), value ? std::optional(*value) : std::nullopt });
        *isTouched_ = true;
    }
    return value ? *value : values_[key];
}

json::object& Ledger::Object(std::string_view key) { return values::AsObject(Touch(key)); }

json::array& Ledger::Array(std::string_view key) { return values::AsList(Touch(key)); }

void Ledger::Load(std::string_view key, json::value value)
{
    values_[key] = std::move(value);
    MakeRoom();
}

std::vector<Ledger::Change> Ledger::Accept()
{
    MakeRoom();
    return std::exchange(touched_, {});
}

const std::vector<Ledger::Change>& Ledger::Changes()
{
    std::erase_if(touched_, [this](const Change& change) {
        const auto now = values_.find(change.key);
        const bool wasOnlyLookedFor = !change.before && now->value().is_array() && now->value().get_array().empty();
        if (wasOnlyLookedFor)
            values_.stable_erase(now);
        return wasOnlyLookedFor || change.before == now->value();
    });
    return touched_;
}

void Ledger::Undo()
{
    for (Change& change : std::exchange(touched_, {})) {
        if (change.before)
            values_[change.key] = std::move(*change.before);
        else
            values_.stable_erase(values_.find(change.key));
    }
    MakeRoom();
}

}
