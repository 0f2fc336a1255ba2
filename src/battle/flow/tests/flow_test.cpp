#include "battle/flow/gameinfo.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/utility.h"
#include "core/scenes.h"
#include "data/base/dataport.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/skills/records.h"
#include "platform/room/hall.h"
#include "platform/room/rooms.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "testing/game.h"
#include "testing/players.h"
#include "testing/ports.h"
#include "ui/framework/main/maincontroller.h"

using M::Battle::GameInfo;

TEST(Battle, OneThatCantBeLoadedLeavesThePlayerInTown)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "packs" }); // begins with an empty cache, as players do: they come through the start scene and its downloads
    tour::Enter(run, "known");
    Client& client = run.TheClient();
    const std::string town = client.world.Get<Scenes>().Active();
    GameInfo::LoadBattleScene(New<FightStartCommon>());
    GameInfo::LoadBattleScene(New<FightStartTower>()); // has no effect, as another battle is being loaded
    EXPECT_TRUE(GameInfo::fightSType->isCopy());
    EXPECT_TRUE(client.PassUntil([] { return !GameInfo::isLoadFight(); }));
    client.Pass(0.2);
    EXPECT_FALSE(LoadManager::I()->LoadSceneUI()->object->Active());
    EXPECT_EQ(client.ui->TextOf("txtContent"), "Not open yet.");

    GameInfo::ReFightNext();
    EXPECT_TRUE(client.PassUntil(GameInfo::isLoadFight));
    EXPECT_EQ(GameInfo::fightSType->fightStartCommon()->fightId, 1);
    EXPECT_TRUE(client.PassUntil([] { return !GameInfo::isLoadFight() && !LoadManager::I()->LoadSceneUI()->object->Active(); }));
    EXPECT_EQ(client.world.Get<Scenes>().Active(), town);
    EXPECT_TRUE(MainController::OpenUI("Options"));
}

/// Some heroes heal their friends when they die. This must happen exactly once, also if the player changes to the next hero before the body
/// has come to rest.
TEST(Battle, WhatAFallenHeroLeavesComesOnce)
{
    using M::Battle::InGameManager;
    const Tour::Settings settings;
    for (const bool isChangedAtOnce : { false, true }) {
        tour::Run run(settings);
        run.Do({ "player", "raised", "42" });
        run.Do({ "battle", "stage", "102" });
        InGameManager& battle = *InGameManager::I();
        battle.SetEnemyAI(false);
        const Ref<M::Battle::Player> falls = battle.player, next = battle.players.at(1);
        next->CurrentLifePoints(next->LifePoints() / 2);
        constexpr int32_t lastStone = 704144; // heals a fifth of everybody's life
        falls->buff->AddBuff(M::Buff::SourceType::Passive, User_skill_buff(1, lastStone));
        falls->DoKill({});
        run.TheClient().Pass(0.3);
        EXPECT_EQ(battle.SubstitutionPlayer(isChangedAtOnce ? 1 : -1), isChangedAtOnce);
        run.TheClient().Pass(5);
        EXPECT_EQ(battle.player, next);
        EXPECT_NEAR(next->CurrentLifePoints() / next->LifePoints(), 0.7f, 0.05f) << isChangedAtOnce;
    }
}

/// The camera shows the victor's face. If the hero looks at a wall or along it at the end, the camera has no room there.
TEST(Battle, WhoWinsBeforeAWallIsInThePicture)
{
    using namespace M::Battle;
    const auto distance = [] {
        const glm::vec3 camera = InGameCameraManager::I()->orbitRig()->transform->WorldPosition();
        return glm::distance(camera, InGameManager::I()->player->transform->WorldPosition());
    };
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "player", "raised", "42" });
    run.Do({ "battle", "stage", "404" }); // a rampart
    run.Do({ "stick", "0", "1", "6" });
    run.Do({ "slay" });
    run.TheClient().Pass(3);
    EXPECT_GT(distance(), 4);

    run.Do({ "player", "known" });
    run.Do({ "room", "1v1" });
    run.Do({ "fighting" });
    Player& hero = *InGameManager::I()->player;
    hero.PhysicsScript()->actorController->SetPosition({ -11.6f, 0, -10.3f });
    hero.transform->rotation = vectors::Turned(90);
    run.Do({ "slay" });
    run.TheClient().Pass(3);
    EXPECT_GT(distance(), 4);
}

/// Buffs for all friends also work on the companion, and on characters who have to be protected.
TEST(Battle, AllFriendsAreThoseWhoFightBesideTheHero)
{
    using M::Battle::InGameManager;
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "player", "raised", "42" });
    run.Do({ "battle", "stage", "107" });
    InGameManager& battle = *InGameManager::I();
    battle.SetEnemyAI(false);
    ASSERT_TRUE(battle.CallLieutenant());
    run.TheClient().Pass(0.2);
    constexpr int32_t spring = 704162, ringOfCandles = 704520;
    for (const int32_t id : { spring, ringOfCandles }) {
        std::vector<std::pair<Ref<M::Battle::Character>, float>> friends;
        for (const Ref<M::Battle::Character>& fighter : battle.allList) {
            if (fighter->Tag() != M::BaseClass::StageObjectTag::Friend)
                continue;
            fighter->PhysicsScript()->actorController->SetPosition(battle.player->transform->WorldPosition() + glm::vec3(1, 0, 0));
            fighter->CurrentLifePoints(fighter->LifePoints() / 2);
            friends.emplace_back(fighter, fighter->CurrentLifePoints());
        }
        EXPECT_EQ(friends.size(), 2);
        battle.player->buff->AddBuff(M::Buff::SourceType::Skill, User_skill_buff(1, id));
        run.TheClient().Pass(1.5);
        for (const auto& [fighter, before] : friends)
            EXPECT_GT(fighter->CurrentLifePoints(), before) << id << " " << fighter->LogName();
    }
}

/// What takes or gives a share of a boss's life, or calls fighters who are measured by it, doesn't know that a whole guild fights this one.
TEST(Battle, AGuildsBossIsMeasuredByTheLifeOfOneFight)
{
    using M::Battle::InGameManager;
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "player", "raised", "42" });
    run.Do({ "battle", "guildboss", "2105" });
    run.Do({ "step", "4" });
    InGameManager& battle = *InGameManager::I();
    battle.SetEnemyAI(false);
    const Ref<M::Battle::Character> boss = battle.enemyList.at(0);
    EXPECT_EQ(boss->LifePoints(), 500'000);
    const float forOne = boss->fightRoleVo()->property->hp;
    EXPECT_LT(forOne, 50'000);
    boss->CurrentLifePoints(400'000);
    constexpr int32_t spring = 704162; // heals by two percent each second
    boss->buff->AddBuff(M::Buff::SourceType::Skill, User_skill_buff(1, spring));
    run.TheClient().Pass(1.5);
    EXPECT_GT(boss->CurrentLifePoints(), 400'000);
    EXPECT_LT(boss->CurrentLifePoints(), 400'000 + forOne / 10);
}

/// A player who only loses the connection keeps the place in the room for a while, with the hero standing there. A player who closes the
/// battle or logs out must not: the next account would be taken for this one.
TEST_F(GameTest, WhoeverClosesABattleOrLogsOutLeavesTheRoomForGood)
{
    room::Hall hall;
    World other;
    Rooms &rooms = world.Get<Rooms>(), &others = other.Get<Rooms>();
    double now = 0;
    const auto enter = [&](Rooms& who, const std::string& user) {
        auto [line, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        who.Connect(std::move(line), { user });
    };
    const auto pass = [&] {
        for (int i = 0; i < 10; ++i) {
            other.Frame(0.02);
            client.Pass(0.02);
            hall.Update(now += 0.02);
        }
    };
    enter(others, "2");
    pass();
    others.Create("arena", { .options = { .places = 2, .keepsAway = 60'000 } });
    for (const bool logsOut : { false, true }) {
        enter(rooms, "1");
        pass();
        rooms.Join("arena");
        pass();
        ASSERT_EQ(others.Members().size(), 2);
        if (logsOut) {
            DataPort::Reset();
        } else {
            M_Utility::isNetGame = true;
            GameInfo::CloseBattleScene(false);
        }
        pass();
        EXPECT_EQ(others.Members().size(), 1) << logsOut;
        EXPECT_TRUE(rooms.CanConnect()) << logsOut;
    }
}

TEST_F(PortsTest, TheLastInALineUpOnlyHelps)
{
    Enter("known");
    const auto teams = [](const std::string& places) {
        Load(json::object { { "updateUser", { { "adventureFormation", places } } } });
        std::string fighters, helpers;
        for (const auto& hero : DataPort::pet->GetUserPetsForFight())
            fighters += std::to_string(hero->pid) + " ";
        for (const auto& hero : DataPort::pet->GetUserPetsForFightFollow())
            helpers += std::to_string(hero->pid) + " ";
        return fighters + "+ " + helpers;
    };
    EXPECT_EQ(teams("1001,1002,0,1003,1004"), "1001 1002 1003 + 1004 ");
    EXPECT_EQ(teams("1001,1002,1003,0"), "1001 1002 1003 + ");
    EXPECT_EQ(teams("1001,1002,1003"), "1001 1002 + ");
    EXPECT_EQ(teams(""), "1001 + ") << "the main role is never missing";
}

TEST_F(PortsTest, ResearchForTheArenaCountsThereAlone)
{
    Enter("known");
    const auto attackIn = [](const Ptr<FightStartTypeVo>& battle) {
        GameInfo::fightSType = New<FightStartType>(battle);
        const float attack = GameInfo::GetRoleFightData(DataPort::pet->GetRoleMain(), "Role", true)->property->pAtk;
        GameInfo::fightSType = nullptr;
        return attack;
    };
    const float usual = attackIn(New<FightStartCommon>());
    EXPECT_FLOAT_EQ(attackIn(New<FightStartArena>()), (usual + 16) * 1.02f); // the bonus of the research at level 2
}

/// The big button has no skill, the role's own ultimate, or that of the master whom the player has chosen.
TEST_F(PortsTest, AWeaponWithoutASkillLeavesItsButtonToTheUltimate)
{
    Enter("anna");
    const auto onButton = [&](const char* ultimates, const char* masters) {
        server::Player& anna = client.game.Find("anna");
        anna.Row("user_pet", 1001, "pid")["skillaoyi"] = ultimates;
        anna.Row("user_pet", 1001, "pid")["aoyiall"] = masters;
        Load(json::object { { "user_pet", anna.Rows("user_pet") } });
        constexpr int32_t big = 10;
        const auto fighter = GameInfo::GetRoleFightData(DataPort::pet->GetRoleMain(), "Friend", true);
        for (const auto& [id, skill] : fighter->skills)
            if (skill->slot == big)
                return id;
        return std::string();
    };
    EXPECT_EQ(onButton("1:0#0", "1:0,0,0:-1"), "99999") << "an empty place";
    EXPECT_EQ(onButton("1:3#1", "1:0,0,0:-1"), "100190");
    EXPECT_EQ(onButton("1:3#1", "1:1,0,0:0"), "100290");
}
