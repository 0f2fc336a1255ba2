#include "platform/ui/keymap.h"

#include <algorithm>
#include <cmath>

DESCRIBE(NamedKey, name, key, alternative)
DESCRIBE(NamedAxis, name, negative, positive)

text::Records<NamedKey> namedKeys("key");
text::Records<NamedAxis> namedAxes("axis");
KeyMap keyboard;

namespace {

template <class Record, class Own> const Record* Find(const Own& own, const text::Records<Record>& known, std::string_view name)
{
    const auto found = own.find(name);
    return found != own.end() ? &found->second : known.Find(name).get();
}

}

const NamedKey* KeyMap::FindKey(std::string_view name) const { return Find(keys_, namedKeys, name); }
const NamedAxis* KeyMap::FindAxis(std::string_view name) const { return Find(axes_, namedAxes, name); }

void KeyMap::SetKey(NamedKey key)
{
    for (auto& [name, other] : keys_) {
        if (allowDuplicates)
            break;
        for (std::string* taken : { &other.key, &other.alternative }) {
            if (*taken == key.key || *taken == key.alternative)
                taken->clear();
        }
    }
    keys_.insert_or_assign(key.name, key);
}

void KeyMap::SetAxis(NamedAxis axis) { axes_.insert_or_assign(axis.name, axis); }

bool KeyMap::GetButton(std::string_view name) const
{
    const NamedKey* button = held_.AnyOn() ? FindKey(name) : nullptr;
    return button && (held_.IsOn(button->key) || held_.IsOn(button->alternative));
}

float KeyMap::GetAxisRaw(std::string_view name) const
{
    const NamedAxis* axis = held_.AnyOn() ? FindAxis(name) : nullptr;
    return axis ? float(GetButton(axis->positive)) - float(GetButton(axis->negative)) : 0;
}

float KeyMap::GetAxis(std::string_view name) const
{
    const auto place = places_.find(name);
    return place == places_.end() || std::abs(place->second) < deadZone ? 0 : place->second;
}

void KeyMap::Advance(float seconds)
{
    if (!held_.AnyOn() && places_.empty())
        return;
    const auto follow = [&](const std::string& name) {
        const float aim = GetAxisRaw(name);
        float& place = places_[name];
        if (aim * place < 0)
            place = 0; // when the direction changes, the axis jumps to the middle first
        const float step = seconds * (aim == 0 ? gravity : sensitivity);
        place += std::clamp(aim - place, -step, step);
    };
    for (const auto& [name, axis] : axes_)
        follow(name);
    for (const auto& [name, axis] : namedAxes.All()) {
        if (!axes_.contains(name))
            follow(name);
    }
    std::erase_if(places_, [](const auto& place) { return place.second == 0; });
}
