#pragma once

#include "data/base/dataport.h"
#include "platform/guard.h"
#include "platform/ref.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

/// The kinds of new items that the player is told about.
enum class TipType : int32_t { equip, item, equip_chip, ride_chip };

/// New items that the player wasn't told about yet, and the function that shows them. Each call of ListenTo replaces that function.
template <class Record>
class NewThings {
public:
    using Listener = std::function<void(const std::vector<Ptr<Record>>&, TipType)>;

    /// Sets the function that shows the items. It is called only as long as the owner exists.
    void ListenTo(Object& owner, Listener listener)
    {
        owner_ = owner;
        listener_ = std::move(listener);
    }
    /// Adds an item unless it is already in the list. It stays there while the main screen is closed, such as during a battle.
    void Add(Ptr<Record> thing)
    {
        if (std::ranges::find(things_, thing) == things_.end())
            things_.push_back(std::move(thing));
    }
    /// Must be called after each load of records. Items of the first load in a login aren't new, so they are dropped; so are all
    /// others until the player's first arrival in town is over.
    void End(TipType type)
    {
        HandOver(type);
        if (!DataPort::isFirstLogin)
            things_.clear();
        isContrast = true;
    }
    /// Passes the new items to the function that shows them. Without one, they wait.
    void HandOver(TipType type)
    {
        if (!isContrast || !owner_ || !listener_)
            return;
        const auto things = std::exchange(things_, {});
        Guard(owner_.Get(), "showing new things", [&] { listener_(things, type); });
    }

    /// Whether new items are shown: false until the first load after a login.
    bool isContrast = false;

private:
    Ref<Object> owner_;
    Listener listener_;
    std::vector<Ptr<Record>> things_;
};
