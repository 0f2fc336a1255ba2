#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct User_achieve;

/// The first feats of a player, each with its prize.
class AchievePort : public Port {
public:
    void Load(const json::value& value);

    Ptr<User_achieve> GetUserAchieve(int32_t id) const { return queue.Find(id); }
    const std::vector<Ptr<User_achieve>>& GetUserAll() const { return queue.All(); }

    /// Some prize waits since the last change of a known feat.
    bool isAchieveComplete = false;
    Signal<> onValueChanged;
    /// Sent when `isAchieveComplete` changes.
    Signal<bool> onValueChangedMsg;
    RecordList<User_achieve> queue;

private:
    void Complete(bool value);
};
