#include "battle/actors/formulas.h"
#include "battle/actors/hits/damage.h"
#include "battle/actors/hits/hit.h"
#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/moves/externalmoves.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/flow/gameinfo.h"
#include "battle/roster/tests/fightertest.h"
#include "core/fixedmirror.h"
#include "core/log.h"
#include "data/base/rows.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/ui/templates.h"
#include "presentation/effects/effectmanager.h"

#include <regex>

using namespace M;
using BaseClass::StageObjectTag;

namespace {

constexpr float much = 1e6f;

/// Each hero plays all its skills once, beside a comrade and in front of an enemy. Their losses of life and their buffs are compared with
/// the tables and with the skill's description.
class HeroSkillsTest : public FighterTest {
protected:
    HeroSkillsTest() { RPN::RPNManager::CreateInstance(); }

    Ref<Battle::Character> Make(const std::string& kind, const Ptr<FightRoleVo>& data, StageObjectTag side, const glm::vec3& at, float turn)
    {
        return Strong(FighterTest::Make(kind, data, side, at, turn));
    }

    static Ref<Battle::Character> Strong(Ref<Battle::Character> fighter)
    {
        fighter->LifePoints(much);
        fighter->CurrentLifePoints(much / 2);
        return fighter;
    }

    static Ptr<FightRoleVo> DataOf(const Base_pet& row, int32_t career, int32_t lv)
    {
        const Ptr<FightRoleVo> data = Battle::GameInfo::GetEnemyFightData(row.id, 40, 0, "Role");
        data->property->crit = 0;
        data->skills = {};
        for (const int32_t id : { 31001, 31002, 31003 })
            data->skills[std::to_string(id)] = New<SkillData>(New<User_skill>(lv, 0, id, 0));
        for (const auto& list : { row.GetListSkills(career), row.GetListAoyi(career) }) {
            for (const Ptr<Base_skill>& skill : list)
                data->skills[std::to_string(skill->id)] = New<SkillData>(New<User_skill>(lv, 0, skill->id, 0));
        }
        return data;
    }

    struct Outcome {
        float lost = 0, comradesLoss = 0; // life that the enemy and the comrade have lost
        std::set<int32_t> own, comrades, enemys; // the buffs that each of them had meanwhile
        bool healsOwn = false, healsComrade = false;
    };

    Outcome Play(const Base_pet& row, int32_t career, const std::string& name, int32_t lv = 1)
    {
        const auto hero = Strong(Hero(row, career, DataOf(row, career, lv)));
        const Ptr<MoveInfo> move = hero->GetMove(name);
        if (!move)
            throw std::runtime_error(row.name + " has no move " + name);
        const auto comrade = Make("raider", nullptr, StageObjectTag::Friend, { 1.6f, 0, -0.6f }, 0);
        const float far = distance > 0 ? distance : std::clamp(move->attackDistance * 0.6f, 0.9f, 3.f);
        const auto enemy
            = Make("raider", Battle::GameInfo::GetEnemyFightData(2005, 1, 0, "enemy"), StageObjectTag::Opponent, { 0, 0, far }, 180);
        client.Pass(0.2);
        if (prepare)
            prepare(*hero, *enemy);
        client.Pass(0.1);
        hero->AddlockTarget(*enemy);
        enemy->AddlockTarget(*hero);
        const float before = enemy->CurrentLifePoints(), comradesBefore = comrade->CurrentLifePoints();
        Outcome seen;
        const auto note = [](const Battle::Character& who, std::set<int32_t>& ids) {
            for (const auto& buff : who.buff->buffs()) {
                if (buff && !(buff->sourceType & Buff::SourceType::Passive))
                    ids.insert(buff->sId);
            }
        };
        float ownLife = hero->CurrentLifePoints(), comradesLife = comradesBefore;
        const auto pass = [&] {
            frame > 0 ? world.Frame(frame) : client.Pass(0.04);
            const auto rose = [](float& life, float now) { return now > std::exchange(life, now); };
            seen.healsOwn |= rose(ownLife, hero->CurrentLifePoints());
            seen.healsComrade |= rose(comradesLife, comrade->CurrentLifePoints());
        };
        hero->CastMove(move, true);
        for (int i = 0; i < 130; ++i) {
            if (i == 6 && enemy->CurrentLifePoints() == before) // an attack, for skills that only react to one
                enemy->CastMove(enemy->GetMove("Attack1"), true);
            pass();
            note(*hero, seen.own);
            note(*comrade, seen.comrades);
            note(*enemy, seen.enemys);
        }
        seen.lost = before - enemy->CurrentLifePoints();
        seen.comradesLoss = comradesBefore - comrade->CurrentLifePoints();
        if (hero->buff->suckingBlood > 0) {
            hero->CastMove(hero->GetMove("Attack1"), true);
            for (int i = 0; i < 15; ++i)
                pass();
        }
        for (const auto& each : { hero, comrade, enemy })
            each->object->Destroy();
        client.Pass(0.1);
        return seen;
    }

    /// Creates the hero that the template describes. The main roles have a stance for each career.
    Ref<Battle::Character> Hero(const Base_pet& row, int32_t career, const Ptr<FightRoleVo>& data)
    {
        const Ref<GameObject> known = templates.Make(row.urlSwf, world);
        CharacterInfo info = *fighters.Get(known->Find<Battle::Player>()->fighter);
        known->Destroy();
        info.combatStance = row.lead == 1 ? Enums::CombatStances(career - 1) : Enums::CombatStances::Stance1;
        const auto fighter = world.Create(row.urlSwf)->Add<Battle::Enemy>();
        fighter->m_stageObjectTag = StageObjectTag::Player;
        fighter->SetLocalIsActivated(true);
        fighter->SetCharacterInfo(info);
        if (weapon)
            Battle::BattleUtility::ChangeExternalMoves(
                *fighter->characterInfo, info.combatStance, std::to_string(weapon->id), weapon->state_info);
        fighter->Initialize();
        fighter->InitCharacterProperty(data);
        return fighter;
    }

    float distance = 0; // of the enemy in metres; 0: within reach of each skill
    double frame = 0; // seconds for each frame of a slow device; 0: a fast one
    /// If set, the hero also has this skill of a weapon.
    Ptr<Base_skill> weapon;

    /// Called before each skill is played.
    std::function<void(Battle::Character& hero, Battle::Character& enemy)> prepare;

    static std::string Wrong(const Ptr<Base_skill>& row, const Outcome& seen, float unit)
    {
        const User_skill skill(1, 0, row->id, 0);
        std::string wrong;
        const auto expect = [&wrong](bool holds, const std::string& what) { wrong += holds ? "" : "\n  " + what; };
        const bool isHarmful = row->type == 0 || row->info.find("#typename#") != std::string::npos;
        const float all = unit * skill.Data();
        if (isHarmful) // some of many hits may miss, and one may be critical
            expect(seen.lost > all * 0.9f && seen.lost < all * 1.8f, fmt::format("took {:.0f} life instead of {:.0f}", seen.lost, all));
        else
            expect(seen.lost <= 0, fmt::format("took {:.0f} life, and its text says nothing of it", seen.lost));
        expect(seen.comradesLoss <= 0, "hurt a comrade");
        if (row->info.find("lows heal") != std::string::npos)
            expect(seen.healsOwn, "blows don't heal");
        else if (std::regex_search(row->info, std::regex("[Hh]eals?\\b")))
            expect(seen.healsComrade, "the comrade isn't healed");
        for (const auto& [damage, blow] : skill.DamageDic())
            for (const int32_t id : blow->BuffIds())
                expect(std::ranges::any_of(skill.UserSkillBuffs(), [id](const auto& buff) { return buff->bid == id; }),
                    fmt::format("its blows can't give buff {}, which it doesn't have", id));
        for (const Ptr<User_skill_buff>& buff : skill.UserSkillBuffs()) {
            if (buff->Trigger() == 0)
                continue; // always active
            const int32_t id = buff->bid;
            const bool isGood = buff->BaseSkillBuffType()->state == 1;
            const std::string name = buff->BaseSkillBuff()->name;
            expect(!seen.enemys.contains(id) || !isGood, name + " helped the enemy");
            expect((!seen.own.contains(id) && !seen.comrades.contains(id)) || isGood, name + " harmed its own side");
            if (buff->Ratio() >= 1)
                expect(isGood ? seen.own.contains(id) : seen.enemys.contains(id), "nobody got " + name);
            if (isGood && !isHarmful)
                expect(seen.comrades.contains(id), "the comrade didn't get " + name);
        }
        return wrong;
    }
};

}

TEST_F(HeroSkillsTest, DoWhatTheirRowsAndTextsSay)
{
    int32_t tried = 0;
    for (const Ptr<Base_pet>& hero : Rows<Base_pet>().All()) {
        for (int32_t career = 1; career <= 3; ++career) {
            const auto skills = hero->GetListSkills(career);
            if (skills.empty())
                continue;
            // The smaller damage of two attempts, as one of fifty hits is critical.
            const float blow = std::min(Play(*hero, career, "Attack1").lost, Play(*hero, career, "Attack1").lost);
            const float unit = blow / User_skill(1, 0, skills.front()->id, 0).Data();
            for (const auto& list : { skills, hero->GetListAoyi(career) }) {
                for (const Ptr<Base_skill>& skill : list) {
                    ++tried;
                    std::string wrong = Wrong(skill, Play(*hero, career, skill->state), unit);
                    if (!wrong.empty()) // once more, as one of fifty hits is critical
                        wrong = Wrong(skill, Play(*hero, career, skill->state), unit);
                    EXPECT_EQ(wrong, "") << hero->name << ": " << skill->name;
                }
            }
        }
    }
    EXPECT_GT(tried, 100);
}

/// While the camera shows a hero's ultimate skill, the time of this hero runs separately. Long frames must not skip its hits.
TEST_F(HeroSkillsTest, StrikeOnASlowDevice)
{
    auto& times = *M::Common::FixedMirrorManager::CreateInstance();
    world.clock.LongestFrame(world.clock.StepLength());
    prepare = [&times](Battle::Character& hero, Battle::Character&) {
        times.ResetFixedMirror();
        times.FixedMirror(*hero.object, nullptr, { .speed = 1, .fixedMirrorSpeed = 1 });
    };
    const auto play = [&](double each) {
        frame = each;
        return Play(*Rows<Base_pet>().Find(1001), 1, "Ultimate").lost;
    };
    const float usual = play(0.033);
    EXPECT_GT(usual, 0);
    for (const double each : { 0.1, 0.25, 0.3, 2.0 })
        EXPECT_GT(play(each), usual / 2) << each;
}

/// Slow blows, and projectiles that start in front of the hero, must also hit an enemy who stands close and strikes first.
TEST_F(HeroSkillsTest, StrikeWhoStandsClose)
{
    for (const Ptr<Base_pet>& hero : Rows<Base_pet>().All())
        for (int32_t career = 1; career <= 3; ++career)
            for (const Ptr<Base_skill>& skill : hero->GetListSkills(career))
                for (distance = 1.1f; distance < 1.6f; distance += 0.4f)
                    if (skill->info.find("#typename#") != std::string::npos)
                        EXPECT_GT(Play(*hero, career, skill->state).lost, 0) << hero->name << ": " << skill->name << " at " << distance;
}

/// Both halves of a held blow must strike, also whoever the first one has thrown to the ground.
TEST_F(HeroSkillsTest, HeldBlowsAreTwiceAsStrong)
{
    for (const Ptr<Base_pet>& hero : Rows<Base_pet>().All()) {
        for (int32_t career = 1; career <= 3; ++career) {
            if (hero->GetListSkills(career).empty())
                continue;
            const float blow = std::min(Play(*hero, career, "Attack1").lost, Play(*hero, career, "Attack1").lost);
            EXPECT_GT(Play(*hero, career, "Force").lost / blow, 1.9f) << hero->name << " " << career;
        }
    }
}

/// Plain blows pass over whoever lies on the ground, so those of a row must not throw anybody there.
TEST_F(HeroSkillsTest, PlainBlowsLeaveEnemiesOnTheirFeet)
{
    for (const Ptr<Base_pet>& row : Rows<Base_pet>().All()) {
        for (int32_t career = 1; career <= 3; ++career) {
            for (const char* name : { "Attack1", "Attack2", "Attack3", "Attack4" }) {
                if (row->GetListSkills(career).empty())
                    continue;
                const auto hero = Strong(Hero(*row, career, DataOf(*row, career, 1)));
                const auto enemy = Make(
                    "raider", Battle::GameInfo::GetEnemyFightData(2005, 1, 0, "enemy"), StageObjectTag::Opponent, { 0, 0, 1.2f }, 180);
                client.Pass(0.3);
                hero->AddlockTarget(*enemy);
                bool hasFallen = false;
                if (const Ptr<MoveInfo> move = hero->GetMove(name))
                    hero->CastMove(move, true);
                for (int i = 0; i < 40; ++i) {
                    client.Pass(0.04);
                    hasFallen |= enemy->ControlsScript()->IsLying();
                }
                EXPECT_FALSE(hasFallen) << row->name << " " << career << " " << name;
                for (const auto& each : { hero, enemy })
                    each->object->Destroy();
                client.Pass(0.1);
            }
        }
    }
}

/// What leaps on from an enemy must reach others, and not strike the same one again.
TEST_F(HeroSkillsTest, LeapToOthersOnly)
{
    const auto spread = [this](int32_t id, int32_t career, const char* move) {
        float least = much, most = 0;
        for (distance = 1; distance < 5; distance += 0.3f) {
            const float lost = Play(*Rows<Base_pet>().Find(id), career, move).lost;
            least = std::min(least, lost);
            most = std::max(most, lost);
        }
        return most / least;
    };
    EXPECT_LT(spread(1007, 3, "Attack1"), 1.6f); // a critical hit is half as strong again
    EXPECT_LT(spread(3000, 2, "Skill1"), 1.6f);
}

/// The main roles can fight with all weapons, which bring them additional skills.
TEST_F(HeroSkillsTest, WeaponsDoWhatTheirSkillsSay)
{
    const Ptr<Base_pet> keeper = Rows<Base_pet>().Find(1001), singer = Rows<Base_pet>().Find(3000);
    for (const Ptr<Base_pet>& hero : { keeper, singer }) {
        for (const Ptr<Base_equip>& piece : Rows<Base_equip>().All()) {
            if (piece->ListSkillID().empty())
                continue;
            weapon = nullptr;
            const float blow = std::min(Play(*hero, piece->career, "Attack1").lost, Play(*hero, piece->career, "Attack1").lost);
            const float unit = blow / User_skill(1, 0, hero->GetListSkills(piece->career).front()->id, 0).Data();
            weapon = piece->ListSkillID().front();
            EXPECT_EQ(Wrong(weapon, Play(*hero, piece->career, "W_Skill"), unit), "") << hero->name << ": " << piece->name;
        }
    }
}

/// A main role plays a master's ultimate with the master's own move, as the blows of that move share the damage.
TEST_F(HeroSkillsTest, UltimatesOfMastersBringTheirMoves)
{
    for (const int32_t role : { 1001, 3000 }) {
        for (const auto& [career, masters] : Rows<Base_pet>().Find(role)->ListAoyiFrom()) {
            for (const Ptr<Base_pet>& master : masters) {
                const Ptr<Base_skill> taught = master->GetListAoyi(career).front();
                const auto move = moveInfos.Find(taught->state_info);
                EXPECT_TRUE(move && move->moveName == taught->state) << master->name;
            }
        }
    }
}

/// Players who pay for a higher level must get more than before, and read so in the description.
TEST_F(HeroSkillsTest, EachLevelBringsMore)
{
    for (const Ptr<Base_skill>& row : Rows<Base_skill>().All())
        if (row->type == 5) // the effect of these skills is only described by their buffs
            EXPECT_NE(User_skill(12, 0, row->id, 0).BuffInfo(), User_skill(13, 0, row->id, 0).BuffInfo()) << row->name;
    for (const Ptr<Base_pet>& hero : Rows<Base_pet>().All())
        for (int32_t career = 1; career <= 3; ++career)
            for (const auto& list : { hero->GetListSkills(career), hero->GetListAoyi(career) })
                for (const Ptr<Base_skill>& row : list) {
                    const User_skill now(12, 0, row->id, 0), next(13, 0, row->id, 0);
                    EXPECT_NE(now.Info(), next.Info()) << hero->name << ": " << row->name;
                    if (row->info.find("#typename#") != std::string::npos)
                        continue; // skills that do damage; the description of all others contains the same number as their buff
                    const Ptr<User_skill_buff> buff = now.UserSkillBuffs().front();
                    const std::string number = now.Info().substr(now.Info().find_first_of("0123456789"));
                    EXPECT_NE(buff->Info().find(number.substr(0, number.find_first_not_of("0123456789."))), std::string::npos)
                        << now.Info() << " / " << buff->Info();
                }
}

TEST_F(HeroSkillsTest, AreStrongerAtAHigherLevel)
{
    const Ptr<Base_pet> hero = Rows<Base_pet>().Find(1002);
    const auto plain = [&](int32_t lv) { // the smaller damage of two attempts, as one of fifty hits is critical
        return std::min(Play(*hero, 1, "Skill2", lv).lost, Play(*hero, 1, "Skill2", lv).lost);
    };
    EXPECT_NEAR(plain(31) / plain(1), 2, 0.1);
}

TEST_F(HeroSkillsTest, CountWhatBuffsSay)
{
    struct Case {
        int32_t id;
        const char* key;
        float percent;
        bool isOnEnemy;
        float factor; // the damage, compared with that without the buff
    };
    const Case cases[] = {
        { 91318, "hurtM", 100, false, 2 }, // deals more
        { 91413, "hurtM", 50, false, 0.5f }, // deals less
        { 91403, "hurtM", 100, true, 2 }, // takes more
        { 10015, "critR", 100, false, 1.5f }, // each blow is critical
        { 10019, "atkM", 100, false, 2 }, // attacks harder
    };
    const Ptr<Base_pet> hero = Rows<Base_pet>().Find(1002);
    const float plain = Play(*hero, 1, "Skill3").lost;
    for (const Case& each : cases) {
        prepare = [&each](Battle::Character& own, Battle::Character& enemy) {
            const auto values = New<Buff::Parameters>();
            (*values)[each.key] = each.percent;
            Buff::BuffController& to = *(each.isOnEnemy ? enemy : own).buff;
            to.AddBuff(to.CreateBuff(Buff::SourceType::Skill, { .id = each.id, .value = values, .duration = 60 }), each.id);
        };
        EXPECT_NEAR(Play(*hero, 1, "Skill3").lost / plain, each.factor, 0.1) << each.id;
    }
    prepare = [](Battle::Character& own, Battle::Character&) { own.buff->AddBuff(Buff::SourceType::Scene, User_skill_buff(1, 3999905)); };
    EXPECT_NEAR(Play(*hero, 1, "Skill3").lost / plain, 1.2, 0.1) << "whom a boss fears";
}

/// Equipment raises both attacks of heroes, the physical and the magic one. Between heroes only the higher one counts, so that armour
/// protects against warriors and warding against mages. Otherwise a blow uses the attack against which its target is less protected.
TEST_F(HeroSkillsTest, TheBetterAttackDecidesBetweenHeroesWhatProtects)
{
    const auto data = [] { return Battle::GameInfo::GetEnemyFightData(2005, 1, 0, "enemy"); };
    const auto own = Make("raider", data(), StageObjectTag::Player, { 0, 0, 0 }, 0),
               enemy = Make("raider", data(), StageObjectTag::Opponent, { 0, 0, 2 }, 180);
    MoveInfo move;
    move.skillData = own->fightRoleVo()->skills.begin()->second;
    move.fightRoleVo = own->fightRoleVo();
    Hit blow;
    blow.owner = own;
    blow.currentMoveInfo = &move;
    blow.damageValue.damageType = Enums::DamageType::Points;
    blow.damageValue.damageOnHit = 0;

    struct Case {
        bool isOwnHero, isEnemyHero;
        float attack, magic, armour, warding, counts; // `counts`: the attack that is left
    };
    const Case cases[] {
        { true, true, 1000, 900, 0, 0, 1000 },
        { true, true, 1000, 900, 600, 0, 1000 / 3.f },
        { true, true, 1500, 900, 600, 0, 1500 / 3.f },
        { true, true, 1000, 900, 0, 600, 1000 },
        { true, true, 900, 1000, 600, 0, 1000 },
        { true, true, 900, 1000, 0, 600, 1000 / 3.f },
        { true, true, 1000, 900, 1650, 0, 1000 / 5.f }, // above 750, only half of the defence counts
        { true, true, 1000, 900, 3300, 0, 1000 / 10.f }, // the defence without a quarter of the attacker's own
        { true, false, 1000, 900, 600, 0, 900 },
        { false, true, 1000, 900, 600, 0, 900 },
        { false, true, 1000, 900, 0, 600, 1000 },
    };
    const float share = move.skillData->us->Data();
    for (const Case& each : cases) {
        const std::pair<Battle::Character*, bool> fighters[] { { own.Get(), each.isOwnHero }, { enemy.Get(), each.isEnemyHero } };
        for (const auto& [fighter, isHero] : fighters) {
            FightRoleVo& role = *fighter->fightRoleVo();
            role.userPet = isHero ? New<User_pet>() : nullptr;
            *role.property = Property();
        }
        own->fightRoleVo()->property->pAtk = each.attack;
        own->fightRoleVo()->property->mAtk = each.magic;
        own->fightRoleVo()->property->pDef = 2400;
        enemy->fightRoleVo()->property->pDef = each.armour;
        enemy->fightRoleVo()->property->mDef = each.warding;
        EXPECT_NEAR(Battle::BattleUtility::CalculateTheDamage(blow, *enemy, false).damage, each.counts * share, 1) << &each - cases;
    }
}

/// A buff that heals at once must not stay on the fighter, as it would prevent the next one.
TEST_F(HeroSkillsTest, EachMealHeals)
{
    const auto eater = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    for (int32_t meal = 0; meal < 3; ++meal) {
        const float before = eater->CurrentLifePoints();
        eater->buff->AddBuff(Buff::SourceType::Item, User_skill_buff(1, 920011));
        client.Pass(0.1);
        EXPECT_GT(eater->CurrentLifePoints(), before + much / 10);
    }
}

/// Some passive buffs give another buff to the enemies whom their fighter strikes. It must be visible on them, so that players know why a
/// fighter is slow, poisoned or weak.
TEST_F(HeroSkillsTest, WhatPassivesGiveToOthersShows)
{
    Effect::EffectManager::CreateInstance();
    const auto own = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    const auto enemy = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 2 }, 180);
    const Ptr<MoveInfo> attack = own->GetMove("Attack1");
    const std::pair<int32_t, int32_t> passives[] { { 100021, 100021 }, { 100041, 100041 }, { 100331, 100331 }, { 704331, 100351 },
        // the passive buff, and the id of the buff that it gives
        { 704353, 100381 }, { 704370, 100011 }, { 704372, 100031 }, { 704373, 905021 } };
    for (const auto& [id, number] : passives) {
        const Ptr<Buff::BaseBuff> passive = own->buff->CreateBuff(Buff::SourceType::Passive, User_skill_buff(1, id));
        passive->probability = 1;
        own->buff->AddBuff(passive, passive->id);
        Hit blow;
        blow.currentMoveInfo = attack.get();
        own->buff->BeforeHitUpdate(*own, *enemy, blow);
        own->buff->AfterHitUpdate(*own, *enemy, blow, false, 10);
        client.Pass(0.1);
        const Ptr<Buff::BaseBuff> given = enemy->buff->FindBuff([number](const Buff::BaseBuff& buff) { return buff.id == number; });
        EXPECT_TRUE(given && given->currentUpdateEffect) << id;
    }
}

TEST_F(HeroSkillsTest, PoisonAndFireWaitForWhoHasLeftTheField)
{
    const auto own = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    const auto enemy = Make("raider", nullptr, StageObjectTag::Opponent, { 0, 0, 2 }, 180);
    const Ptr<Buff::BaseBuff> passive = own->buff->CreateBuff(Buff::SourceType::Passive, User_skill_buff(1, 100041));
    passive->probability = 1;
    own->buff->AddBuff(passive, passive->id);
    Hit blow;
    const Ptr<MoveInfo> attack = own->GetMove("Attack1");
    blow.currentMoveInfo = attack.get();
    own->buff->AfterHitUpdate(*own, *enemy, blow, false, 10);
    const auto fire = New<Buff::HPAdvancedBuff>();
    fire->value = -100;
    fire->duration = 60;
    enemy->buff->AddBuff(fire, 1);
    const float before = enemy->CurrentLifePoints();
    enemy->object->Active(false);
    client.Pass(1.5f);
    EXPECT_EQ(enemy->CurrentLifePoints(), before);
    enemy->object->Active(true);
    client.Pass(1.5f);
    EXPECT_LT(enemy->CurrentLifePoints(), before);
}

/// Several heroes may slow the same fighter, each by most of its speed. Its speed must not become negative.
TEST_F(HeroSkillsTest, WhoIsSlowedByMoreThanAllStands)
{
    const auto fighter = Make("raider", nullptr, StageObjectTag::Player, { 0, 0, 0 }, 0);
    const float before = fighter->characterInfo->currentRunForwardSpeed();
    for (const int32_t id : { 902011, 100021 }) { // the second one is given to enemies by a passive buff
        const auto slow = fighter->buff->CreateBuff(Buff::SourceType::Hit,
            Buff::BuffData { .id = 90201, .value = New<Buff::Parameters>(User_skill_buff(50, id).Values()), .duration = 2 });
        slow->id = id;
        fighter->buff->AddBuff(slow, id);
    }
    client.Pass(0.1);
    EXPECT_GT(before, 0);
    EXPECT_EQ(fighter->characterInfo->currentRunForwardSpeed(), 0);
}

TEST_F(HeroSkillsTest, PassivesComeBackWithTheirFighter)
{
    const Ptr<FightRoleVo> data = Battle::GameInfo::GetEnemyFightData(2005, 1, 0, "enemy");
    data->passiveBuffs = { New<User_skill_buff>(1, 100371) }; // it acts every fifteen seconds
    const auto fighter = Make("raider", data, StageObjectTag::Player, { 0, 0, 0 }, 0);
    const int32_t kind = data->passiveBuffs.front()->Type();
    EXPECT_TRUE(fighter->buff->ExistsBuff(kind));
    fighter->IsDied(true);
    client.Pass(0.1);
    EXPECT_FALSE(fighter->buff->ExistsBuff(kind));
    fighter->ResetData();
    client.Pass(0.1);
    EXPECT_TRUE(fighter->buff->ExistsBuff(kind));
}
