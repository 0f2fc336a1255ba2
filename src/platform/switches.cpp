#include "platform/switches.h"

void Switches::Set(std::string_view name, bool isOn)
{
    auto found = switches_.find(name);
    if (found == switches_.end()) {
        if (!isOn)
            return;
        found = switches_.emplace(name, Switch()).first;
    }
    Switch& known = found->second;
    if (isOn == (known.waiting.empty() ? known.isOn : known.waiting.back()))
        return; // a held key sends the same state again and again
    if (known.isNew) {
        known.waiting.push_back(isOn);
    } else {
        known.isOn = isOn;
        known.isNew = true;
    }
}

bool Switches::IsOn(std::string_view name) const
{
    const auto found = switches_.find(name);
    return found != switches_.end() && found->second.isOn;
}

void Switches::Looked()
{
    for (auto& [name, known] : switches_) {
        known.isNew = !known.waiting.empty();
        if (known.isNew) {
            known.isOn = known.waiting.front();
            known.waiting.pop_front();
        }
    }
    std::erase_if(switches_, [](const auto& each) { return !each.second.isOn && !each.second.isNew; });
}

void Switches::Clear() { switches_.clear(); }
