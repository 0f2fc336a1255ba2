#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_achieve;

/// The player's records of the early achievements ("feats"), each of which has a prize to claim.
class AchievePort : public Port {
public:
    void Load(const json::value& value);

    Ptr<User_achieve> GetUserAchieve(int32_t id) const { return queue.Find(id); }
    const std::vector<Ptr<User_achieve>>& GetUserAll() const { return queue.All(); }

    /// True after an achievement was completed while the player was logged in, until no prize is left to claim.
    bool isAchieveComplete = false;
    Signal<> onValueChanged;
    /// Sent when `isAchieveComplete` changes.
    Signal<bool> onValueChangedMsg;
    RecordList<User_achieve> queue;

private:
    void Complete(bool value);
};
