#pragma once

#include "data/ports/port.h"
#include "battle/flow/fightstart.h"

#include <map>

/// What changes a hero's attributes in one mode of battle, such as "plv", the levels of the player's research.
struct FightCommonPropertyData {
    json::object data;
    std::string roleType = "Role";
};

/// The changes to attributes that hold in battles, by role and mode.
class FightProperty : public Port {
public:
    void Add(const std::string& role, FightStartTypeEnum type, Ptr<FightCommonPropertyData> data)
    {
        dictFightData[role][type] = std::move(data);
    }
    /// None when nothing was added.
    Ptr<FightCommonPropertyData> Get(const std::string& role, FightStartTypeEnum type) const;
    void Clear(const std::string& role, FightStartTypeEnum type);
    void Destroy() override { dictFightData.clear(); }

private:
    std::map<std::string, std::map<FightStartTypeEnum, Ptr<FightCommonPropertyData>>> dictFightData;
};
