#include "battle/flow/fightmission.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/equipment/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace M::Battle {

namespace {

const bool isResetKnown = OnFreshStart([] {
    FightMission::Destroy();
    FightMission::maxCombo = 0;
});

/// The result of testing a mission. If `isPass` isn't set, the mission keeps its previous result.
struct Verdict {
    std::optional<bool> isPass;
    std::string text;
};

/// The data for testing a mission: the battle, whether it is won, and the values in the mission's row.
struct Case {
    const InGameManager& battle;
    bool win;
    const std::vector<std::string>& values;

    /// Reads a value as a number. "e_2005" and "2005" are both 2005.
    int32_t Number(size_t index) const
    {
        const std::string text = index < values.size() ? values[index] : "";
        return int32_t(::values::ParseInt(text.substr(text.find('_') == text.npos ? 0 : text.find('_') + 1)));
    }
    int32_t First() const { return Number(0); }
    int32_t Second() const { return Number(1); }
    float Seconds() const { return battle.GameRunTime; }
    Ptr<CharacterBattleData> Main() const { return DataOf(battle.mainPlayer); }
    /// Statistics of the hero whom the main hero can summon, or null.
    Ptr<CharacterBattleData> Called() const { return DataOf(battle.mainPlayer ? battle.GetPlayerPet(battle.mainPlayer) : nullptr); }

    static Ptr<CharacterBattleData> DataOf(const Ref<Character>& fighter)
    {
        return fighter && fighter->characterInfo ? fighter->characterInfo->characterBattleData : nullptr;
    }
};

/// Formats the progress of a mission, such as "(15/90)".
std::string Of(int64_t value, int64_t wanted) { return fmt::format("({}/{})", value, wanted); }
Verdict Flag(bool isPass) { return { isPass, isPass ? "(1/1)" : "(0/1)" }; }
/// Returns a verdict whose text shows how much of `wanted` is left after subtracting `value`, such as the remaining seconds.
Verdict Left(bool isPass, float value, int32_t wanted) { return { isPass, Of(std::max(0, wanted - int32_t(value)), wanted) }; }

/// Passed if the battle is over within the time in the mission's row. With `mustWin`, it must also be won.
Verdict InTime(const Case& c, bool mustWin) { return Left((c.win || !mustWin) && c.Seconds() <= float(c.First()), c.Seconds(), c.First()); }

/// Passed if a certain fighter dies within some seconds after its appearance.
Verdict FallsSoon(const Case& c)
{
    const Ptr<CharacterBattleData> fighter = c.battle.GetBattleData(c.First());
    if (!fighter)
        return { {}, Of(c.Second(), c.Second()) };
    const float lived = float(c.battle.world.clock.Now() - fighter->TimeBorn);
    Verdict verdict { {}, Of(std::max(0, c.Second() - int32_t(lived)), c.Second()) };
    if (fighter->isDied)
        verdict.isPass = float(fighter->TimeDied - fighter->TimeBorn) < float(c.Second());
    return verdict;
}

/// Passed if every hero has kept at least the given percentage of life.
Verdict KeepsLife(const Case& c)
{
    if (!c.battle.player)
        return {};
    const bool isPass = std::ranges::all_of(c.battle.players, [&](const Ref<Player>& each) {
        const Ref<Player> hero = c.battle.FighterFor(each);
        return !hero || hero->LifePoints() <= 0 || hero->CurrentLifePoints() / hero->LifePoints() >= float(c.First()) / 100;
    });
    return { isPass, Of(int64_t(c.battle.player->ShownLife() * 100), c.First()) };
}

/// Passed if the main hero carries a certain weapon.
Verdict Weapon(const Case& c)
{
    const Ptr<FightRoleVo> data = c.battle.mainPlayer ? c.battle.mainPlayer->fightRoleVo() : nullptr;
    if (!data || data->equipName.empty() || c.values.empty())
        return {};
    const Ptr<Base_equip> row = c.values[0].starts_with("equip_") ? Rows<Base_equip>().Find(c.First()) : nullptr;
    return Flag(data->equipName == (row ? row->name : c.values[0]));
}

/// Adds up a statistic of the main hero and the hero whom it can summon. Returns nullopt without a main hero.
template <class Count>
std::optional<int32_t> Together(const Case& c, Count&& count)
{
    const Ptr<CharacterBattleData> main = c.Main(), called = c.Called();
    return main ? std::optional(count(*main) + (called ? count(*called) : 0)) : std::nullopt;
}

/// Passed as long as a statistic stays below the number in the mission's row.
template <class Count>
Verdict Fewer(const Case& c, Count&& count)
{
    const std::optional<int32_t> total = Together(c, count);
    return total ? Left(*total < c.First(), float(*total), c.First()) : Verdict();
}

/// Passed if the hero whom the main hero can summon has killed enough enemies.
Verdict Kills(const Case& c)
{
    if (!c.Main())
        return {};
    const Ptr<CharacterBattleData> called = c.Called();
    const int32_t killer = called ? called->Id : -1;
    const auto kills
        = std::ranges::count_if(c.battle.AllBattleData, [killer](const auto& each) { return each->isDied && each->KillerId == killer; });
    return { kills >= c.First(), Of(kills, c.First()) };
}

/// Passed if a certain skill has been used often enough.
Verdict Skill(const Case& c)
{
    const std::optional<int32_t> uses = Together(c, [&c](const CharacterBattleData& hero) { return hero.GetBySkillId(c.Second()); });
    return uses ? Verdict { *uses >= c.First(), Of(*uses, c.First()) } : Verdict();
}

/// Tests whether a mission has been accomplished. `kind` is its id in the table of missions.
Verdict Judge(int32_t kind, const Case& c)
{
    switch (kind) {
    case 1: return Flag(c.win); // victory
    case 2: return { c.win, fmt::format("({:.1f}/{})", c.Seconds(), GameInfo::battleTime()) }; // victory in time
    case 3: return FallsSoon(c);
    case 4: return InTime(c, /*mustWin=*/true);
    case 5: return KeepsLife(c);
    // victory over all waves
    case 6: return SpawnManager::IsValid() ? Flag(c.win && SpawnManager::I()->IsSpawnEnd()) : Verdict();
    case 7: return Weapon(c);
    case 8: return Flag(!c.battle.hasSummonPlayer); // no other hero was summoned
    case 9: return { FightMission::maxCombo >= c.First(), Of(FightMission::maxCombo, c.First()) };
    case 10: return Fewer(c, [](const CharacterBattleData& hero) { return hero.GetBySkillName("Roll"); }); // rolls
    case 11: return Fewer(c, [](const CharacterBattleData& hero) { return hero.countHurt; }); // hits taken
    case 12: { // a certain fighter has died
        const Ptr<CharacterBattleData> fighter = c.battle.GetBattleData(c.First());
        return Flag(fighter && fighter->isDied);
    }
    case 13: return InTime(c, /*mustWin=*/false);
    case 14: return Kills(c);
    case 15: return Fewer(c, [](const CharacterBattleData& hero) { return hero.countDown; }); // falls
    case 16: return Skill(c);
    default: return {};
    }
}

}

void FightMission::InitData(const Missions& missions)
{
    maxCombo = 0;
    listData = New<std::vector<FightMissionVo>>();
    for (const Ptr<CopyMission_Vo>& mission : missions)
        listData->push_back({ mission, false, "" });
}

void FightMission::OnFightEnd(bool win)
{
    if (!listData || !InGameManager::IsValid())
        return;
    for (FightMissionVo& mission : *listData) {
        const Verdict verdict = mission.missionVo->baseVo
            ? Judge(mission.missionVo->baseVo->id, { *InGameManager::I(), win, mission.missionVo->values })
            : Verdict();
        mission.isPass = verdict.isPass.value_or(mission.isPass);
        mission.extraInfo = verdict.text;
    }
}

bool FightMission::HasPassAll() { return !listData || std::ranges::all_of(*listData, &FightMissionVo::isPass); }

int32_t FightMission::GetResultNum() { return 3 - (listData ? int32_t(std::ranges::count(*listData, false, &FightMissionVo::isPass)) : 0); }

std::vector<std::string> FightMission::GetResultNumStr()
{
    std::vector<std::string> all;
    for (const FightMissionVo& mission : listData ? *listData : std::vector<FightMissionVo>())
        all.emplace_back(mission.isPass ? "1" : "0");
    return all;
}

std::string FightMission::GetResult()
{
    std::vector<std::string> flags = GetResultNumStr();
    flags.resize(3, "1");
    return values::Join(flags);
}

std::vector<std::string> FightMission::GetExtraInfo()
{
    std::vector<std::string> all;
    for (const FightMissionVo& mission : listData ? *listData : std::vector<FightMissionVo>())
        all.push_back(mission.extraInfo);
    return all;
}

}
