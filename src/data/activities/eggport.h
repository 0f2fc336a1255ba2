#pragma once

#include "data/base/port.h"

class EggGameData;
struct User_plan_egg;
struct User_plan_egg_item;

/// The egg game. Each of its activities belongs to a plan (an activity for a limited time), which says when it runs. `pid` is the id of the
/// plan.
class Port_GameEgg : public Port {
public:
    void LoadRefreshTime(const json::value& value);
    void LoadBaseData(const json::value& value);
    void LoadUserData(const json::value& value);
    void LoadUserEggItem(const json::value& value);

    /// Returns the data of a plan and creates it at the first call.
    Ptr<EggGameData> GetGameData(int32_t pid);
    Ptr<User_plan_egg> GetUserData(int32_t pid);
    Ptr<User_plan_egg_item> GetUserEggItem(int32_t pid, int32_t eid);
    std::vector<Ptr<User_plan_egg>> GetAllUserData() const;
    const std::vector<Ptr<EggGameData>>& GetAllEggGameData() const { return listGameData; }
    /// Returns whether the player has a free try or an item of the game, which shows a red dot.
    bool IsPlanHasRed(int32_t pid);
    void Destroy() override;

    Signal<Ptr<EggGameData>> OnEggGameDataChanged;
    int32_t refreshTime = 0;
    std::vector<Ptr<EggGameData>> listGameData;
};
