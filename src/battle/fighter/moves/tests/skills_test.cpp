#include "battle/actors/hits/hit.h"
#include "battle/fighter/characterinfo.h"
#include "battle/fighter/moves/externalmoves.h"
#include "battle/fighter/moves/skillbinding.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"
#include "testing/game.h"

using namespace M;

namespace {

std::string Names(const std::vector<MoveInfo>& moves)
{
    std::string names;
    for (const MoveInfo& move : moves)
        names += (names.empty() ? "" : " ") + move.moveName;
    return names;
}

}

/// Heroes of one career share a set of moves, but the damage of the moves comes from each hero's own skills.
TEST_F(GameTest, MovesBelongToTheSkillsOfTheirFighter)
{
    FightRoleVo fighter;
    for (const int32_t id : { 100100, 100102 })
        fighter.skills[std::to_string(id)] = New<SkillData>(New<User_skill>(1, 1001, id, 1));
    std::vector<Ptr<MoveInfo>> moves;
    for (const MoveInfo& move : moveSets.Get("Warrior")->attackMoves)
        moves.push_back(move.Allocate());
    BindSkills(moves, &fighter);
    const auto named = [&](std::string_view name) -> const MoveInfo& {
        return **std::ranges::find(moves, name, [](const auto& move) -> std::string_view { return move->moveName; });
    };
    const auto skillOf = [&](std::string_view name) { return named(name).dataId; };
    EXPECT_EQ(skillOf("Attack1"), "100100");
    EXPECT_EQ(skillOf("Attack3"), "100100") << "a chain belongs to the skill of its first blow";
    EXPECT_EQ(skillOf("Riposte"), "100102");
    EXPECT_EQ(skillOf("Skill1") + skillOf("Roll"), "");
    EXPECT_EQ(named("Attack1").hits.at(0).damageValue.damageId, 100100);
}

TEST_F(GameTest, AWeaponBringsItsSkill)
{
    CharacterInfo info;
    MoveSetData& set = info.moves.emplace_back();
    set.moveSetData = "Archer";
    const std::string before = Names(set.AttackMoves());
    Battle::BattleUtility::ChangeExternalMoves(info, Enums::CombatStances::Stance1, "31002", "NoSuchMove");
    EXPECT_EQ(Names(set.AttackMoves()), before);
    Battle::BattleUtility::ChangeExternalMoves(info, Enums::CombatStances::Stance1, "31002", "LongDraw");
    EXPECT_EQ(Names(set.AttackMoves()), before + " W_Skill");
    EXPECT_EQ(set.AttackMoves().back().dataId, "31002");

    MoveInfo better;
    better.moveName = "Attack2";
    better.previousMoves = { "Riposte" }; // the move that must precede it is added, too
    Battle::BattleUtility::ChangeExternalMoves(info, Enums::CombatStances::Stance1, { better });
    EXPECT_EQ(Names(set.AttackMoves()), before + " W_Skill Riposte");
    EXPECT_EQ(set.AttackMoves()[2].previousMoves, better.previousMoves) << "in the old one's place";
    EXPECT_EQ(Names(moveSets.Get("Archer")->attackMoves), before) << "the text stays as it is";
}
