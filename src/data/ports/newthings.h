#pragma once

#include "data/ports/dataport.h"
#include "platform/guard.h"
#include "platform/ref.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

/// What kind of new things the tip of new items is shown.
enum class TipType : int32_t { equip, item, equip_chip, ride_chip };

/// New things that wait to be shown, with the one who shows them. A new listener takes the place of the old one.
template <class Record>
class NewThings {
public:
    using Listener = std::function<void(const std::vector<Ptr<Record>>&, TipType)>;

    /// Falls silent with its owner.
    void ListenTo(Object& owner, Listener listener)
    {
        owner_ = owner;
        listener_ = std::move(listener);
    }
    /// Adds a record once. It waits while the main screen is away, such as during a battle.
    void Add(Ptr<Record> thing)
    {
        if (std::ranges::find(things_, thing) == things_.end())
            things_.push_back(std::move(thing));
    }
    /// Must be called when a load ends. Nothing is new in the first load of a login, and nothing waits until the main screen has
    /// handled what pops up after it.
    void End(TipType type)
    {
        HandOver(type);
        if (!DataPort::isFirstLogin)
            things_.clear();
        isContrast = true;
    }
    void HandOver(TipType type)
    {
        if (!isContrast || !owner_ || !listener_)
            return;
        const auto things = std::exchange(things_, {});
        Guard(owner_.Get(), "showing new things", [&] { listener_(things, type); });
    }

    /// From the first load on; the main screen switches it, too.
    bool isContrast = false;

private:
    Ref<Object> owner_;
    Listener listener_;
    std::vector<Ptr<Record>> things_;
};
