#include "platform/store/preferences.h"

#include "platform/guard.h"
#include "platform/store/folder.h"
#include "platform/world.h"

namespace store {

Preferences::Preferences(World& world)
    : file_(world.Get<Folder>().Path() / "preferences.json")
{
    const bool worked = Guard(nullptr, "reading " + file_, [&] {
        if (const std::string text = ReadAll(file_); !text.empty())
            values_ = json::parse(text).as_object();
    });
    if (!worked) // for whoever wants to mend it
        Guard(nullptr, "keeping " + file_, [&] { SetAside(file_); });
}

int32_t Preferences::Get(std::string_view key, int32_t fallback) const
{
    const json::value* found = values_.if_contains(key);
    return found && found->is_int64() ? static_cast<int32_t>(found->get_int64()) : fallback;
}

float Preferences::Get(std::string_view key, float fallback) const
{
    const json::value* found = values_.if_contains(key);
    return found && found->is_number() ? found->to_number<float>() : fallback;
}

std::string Preferences::Get(std::string_view key, std::string_view fallback) const
{
    const json::value* found = values_.if_contains(key);
    return std::string(found && found->is_string() ? std::string_view(found->get_string()) : fallback);
}

void Preferences::Put(std::string_view key, json::value value)
{
    json::value& old = values_[key];
    if (old == value)
        return;
    old = std::move(value);
    Write();
}

void Preferences::Remove(std::string_view key)
{
    const auto found = values_.find(key);
    if (found == values_.end())
        return;
    values_.stable_erase(found);
    Write();
}

void Preferences::Write() const
{
    Guard(nullptr, "saving preferences", [&] { Replace(file_, json::serialize(values_), Readers::Everybody, Survives::PowerCut); });
}

}
