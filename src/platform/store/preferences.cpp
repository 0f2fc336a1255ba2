#include "platform/store/preferences.h"

#include "platform/guard.h"
#include "platform/store/fault.h"
#include "platform/store/folder.h"
#include "platform/world.h"

namespace store {

namespace {

/// Accepts invalid UTF-8, because texts from servers may have been stored.
const json::parse_options anyLetters { .allow_invalid_utf8 = true };

/// Reads the newer copy of the values, which exists only if the program didn't end normally. Returns null if there is none, or if a power
/// failure has damaged it.
json::value ReadLatest(const std::string& file)
{
    boost::system::error_code error;
    json::value values = json::parse(ReadAll(file), error, {}, anyLetters);
    return !error && values.is_object() ? values : json::value();
}

}

Preferences::Preferences(World& world)
    : file_(world.Get<Folder>().Path() / "preferences.json")
    , latest_(file_ + ".latest")
{
    json::value latest;
    Guard(nullptr, "reading " + latest_, [&] { latest = ReadLatest(latest_); });
    if (latest.is_object()) {
        values_ = std::move(latest.as_object());
        Write();
        return;
    }
    const bool worked = Guard(nullptr, "reading " + file_, [&] {
        if (const std::string text = ReadAll(file_); !text.empty())
            values_ = json::parse(text, {}, anyLetters).as_object();
    });
    if (!worked) // keep the damaged file, because the user may want to repair it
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

Preferences::~Preferences()
{
    if (!isWritten_)
        Write();
}

/// Writes the values to `latest_` at once, and lets a thread write them to `file_`.
void Preferences::Write()
{
    isWritten_ = Guard(nullptr, "saving preferences", [&] {
        const std::string text = json::serialize(values_);
        const std::lock_guard lock(mutex_);
        Replace(latest_, text);
        unsaved_ = text;
        if (!std::exchange(isSaving_, true))
            saver_ = std::async(std::launch::async, [this] { Save(); });
    });
}

/// Writes the values to `file_`, on a thread of its own. If that fails, `latest_` stays and is read at the next start.
void Preferences::Save()
{
    std::unique_lock lock(mutex_);
    while (!unsaved_.empty()) {
        const std::string text = std::exchange(unsaved_, {});
        lock.unlock();
        bool isSaved = true;
        try {
            Replace(file_, text, Readers::Everybody, Survives::PowerCut);
        } catch (const Fault&) {
            isSaved = false;
        }
        lock.lock();
        std::error_code ignored;
        if (isSaved && unsaved_.empty())
            std::filesystem::remove(latest_, ignored);
    }
    isSaving_ = false;
}

}
