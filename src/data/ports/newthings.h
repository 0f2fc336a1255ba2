#pragma once

#include "data/ports/dataport.h"
#include "platform/guard.h"
#include "platform/ref.h"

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
    /// A load begins.
    void Begin() { things_.clear(); }
    void Add(Ptr<Record> thing) { things_.push_back(std::move(thing)); }
    /// It ends. Nothing is new in the first load of a login, and nothing waits until the main screen has handled what pops
    /// up after it.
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
