#pragma once

#include "platform/data.h"

#include <future>
#include <mutex>

class World;

namespace store {

/// Settings of this device: numbers and texts by key. When Set returns, the change is safe even if the program crashes; some milliseconds
/// later it is also safe from a power failure, because a thread of its own waits for the disk. If a change can't be written, the error is
/// reported, and the next change or the destructor tries again.
class Preferences {
public:
    explicit Preferences(World& world);
    ~Preferences();

    /// Returns a value, or `fallback` if it is missing or of another type.
    int32_t Get(std::string_view key, int32_t fallback) const;
    float Get(std::string_view key, float fallback) const;
    std::string Get(std::string_view key, std::string_view fallback) const;
    template <class T> void Set(std::string_view key, const T& value) { Put(key, json::value_from(value)); }

    bool Has(std::string_view key) const { return values_.contains(key); }
    void Remove(std::string_view key);

private:
    void Put(std::string_view key, json::value value);
    void Write();
    void Save();

    std::string file_;
    /// A file with the newest values, which a power failure may still destroy. It is deleted as soon as `file_` contains them, too.
    std::string latest_;
    json::object values_;
    bool isWritten_ = true;

    std::mutex mutex_; ///< Guards the following members and the file `latest_`.
    std::string unsaved_;
    bool isSaving_ = false;
    std::future<void> saver_; ///< The thread that runs Save. The destructor of this member waits for it.
};

}
