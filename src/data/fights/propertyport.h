#pragma once

#include "data/base/port.h"
#include "data/fights/fightstart.h"
#include "data/fights/property.h"

#include <map>

struct FightRoleVo;

enum class FightPropetyType : int32_t { Others, Common, Ladder, Tower, Maid, Bay, Mine, Wild, BossGuild };

/// Calculates the attributes with which a hero fights in one mode. `data` may contain "plv", the levels of the player's research.
class FightBasePropertyData {
public:
    explicit FightBasePropertyData(json::object data = {}, FightPropetyType type = FightPropetyType::Others)
        : data(std::move(data))
        , fightType(type)
    {
    }
    virtual ~FightBasePropertyData() = default;

    void SetData(json::object value) { data = std::move(value); }
    /// Calculates the hero's attributes for this mode, including the research in `plv`, and stores them in the fighter's `userPet`,
    /// which must not be null.
    void Work(const FightRoleVo& fighter) const;

    json::object data;
    std::optional<Property> prop; // used instead of the hero's own attributes, if set
    FightPropetyType fightType;
    std::string roleType = "Role";

protected:
    virtual bool IsFor() const { return true; }
    /// The mode of battle whose research is applied.
    virtual FightStartTypeEnum Mode() const { return FightStartTypeEnum::Common; }
};

class FightCommonPropertyData : public FightBasePropertyData {
public:
    explicit FightCommonPropertyData(json::object data = {})
        : FightBasePropertyData(std::move(data), FightPropetyType::Common)
    {
    }

protected:
    bool IsFor() const override { return roleType != "enemy"; }
};

class FightLadderPropertyData : public FightBasePropertyData {
public:
    explicit FightLadderPropertyData(json::object data = {})
        : FightBasePropertyData(std::move(data), FightPropetyType::Ladder)
    {
    }

protected:
    FightStartTypeEnum Mode() const override { return FightStartTypeEnum::Ladder; }
};

class FightGuildBossPropertyData : public FightBasePropertyData {
public:
    explicit FightGuildBossPropertyData(json::object data = {})
        : FightBasePropertyData(std::move(data), FightPropetyType::BossGuild)
    {
    }

protected:
    FightStartTypeEnum Mode() const override { return FightStartTypeEnum::BossGuild; }
};

/// Changes of attributes in battles, for each type of role and each mode.
class FightProperty : public Port {
public:
    void Add(const std::string& role, FightStartTypeEnum type, Ptr<FightBasePropertyData> data)
    {
        dictFightData[role][type] = std::move(data);
    }
    /// Returns null if nothing was added for this role and mode.
    Ptr<FightBasePropertyData> Get(const std::string& role, FightStartTypeEnum type) const;
    void Clear(const std::string& role, FightStartTypeEnum type);
    /// Applies the changes for this role and mode. If there are none, the hero gets its own attributes.
    void SetData(const FightRoleVo& fighter, const std::string& role, FightStartTypeEnum type) const;
    void ClearAll() { dictFightData.clear(); }
    void Destroy() override { ClearAll(); }

private:
    std::map<std::string, std::map<FightStartTypeEnum, Ptr<FightBasePropertyData>>> dictFightData;
};
