/*
 * Turns the data of a stage, bounty, arena or ladder match into a battle, counts what is found in
 * it, and takes it down again. Each mode fills its own start object; Begin then discards the last
 * battle's data and stores the object in fightSType, the heroes become fighter data in the role
 * lists, and Enter opens the loading screen. While fightSType is set, isLoadFight() is true and
 * these starts are refused, so a rematch has to go through CloseBattleScene first. All of this
 * state is static and has to be cleared explicitly.
 */
#include "battle/flow/gameinfo.h"

#include "battle/actors/formulas.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/net/networkmanager.h"
#include "battle/net/utility.h"

#include "assets/loading/applicationmanager.h"
#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/flow/ingamemanager.h"
#include "core/above/battles.h"
#include "core/above/town.h"
#include "core/fixedmirror.h"
#include "core/pools.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerecords.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/highladderport.h"
#include "data/pvp/ladderport.h"
#include "data/pvp/records.h"
#include "data/skills/records.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicache.h"

using namespace M::Common;

namespace M::Battle {

GameInfo::Roles GameInfo::listRole, GameInfo::listLieutenantRole, GameInfo::listEnemy;
GameInfo::Teams GameInfo::netUserPet;
std::map<int32_t, GameInfo::Roles> GameInfo::netFightRoleVo;
Ptr<GameBattleInfo> GameInfo::gameBattleInfo;
Ptr<FightStartType> GameInfo::fightSType;
FightReturnVo GameInfo::fightReturnVo;
std::vector<std::string> GameInfo::listAwards;
std::vector<int32_t> GameInfo::awardsNum;
std::map<int32_t, int32_t> GameInfo::awardsNumDic_;

namespace {

// A fightSType left over from before would keep isLoadFight() true, and LoadBattleScene would then
// refuse to start.
const bool isResetKnown = OnFreshStart([] {
    GameInfo::fightSType = nullptr;
    GameInfo::fightReturnVo = {};
    GameInfo::listAwards.clear();
    GameInfo::gameBattleInfo = nullptr;
    GameInfo::netUserPet.clear();
    for (GameInfo::Roles* roles : { &GameInfo::listRole, &GameInfo::listLieutenantRole, &GameInfo::listEnemy })
        roles->clear();
});
/// What the layers below ask of battles.
class GameBattles : public above::Battles {
public:
    bool IsRunning() override { return GameInfo::isLoadFight(); }
    void Start(Ptr<FightStartPve> start) override { GameInfo::LoadBattleScene(std::move(start)); }
    void StartStage(Ptr<User_copy> stage, int32_t fight, std::vector<std::string> awards) override
    {
        GameInfo::listAwards = std::move(awards);
        GameInfo::LoadBattleScene(std::move(stage), fight);
    }
    void GoOn(Ptr<FightStartTower> floor) override { GameInfo::NextTower(std::move(floor)); }
};
const bool registered = above::battles.Provide<GameBattles>();

// True only means that no screen opens afterwards; the battle itself is removed as usual.
const bool endsWithTheLogin = DataPort::AtReset([] { GameInfo::CloseBattleScene(/*isReFight=*/true); });
/// The room server knows a connection by the account that opened it. A battle server resets the ports while it is in its room, so it keeps
/// its connection.
const bool leavesRoomsWithTheLogin = DataPort::AtReset([] {
    if (!SocketController::isServerMode)
        TheWorld().Get<Rooms>().Disconnect(Leaving::ForGood);
});

/// Copies the columns that all tables of stages have in common.
template <class Row>
void TakeStage(FightStartPve& start, const Row& row)
{
    start.name = row.name;
    start.listStarMission = row.listStarMission();
    start.time = row.passTime;
    start.battleData = row.battleData;
    start.battleLv = row.battleLv;
    start.battleDataSetting = row.battleDataSetting;
    start.battleBgm = row.BGM;
    start.dropMode = row.dropMode;
}

/// Creates the data that a battle in a stage of the main dungeon starts with.
Ptr<FightStartCommon> StartOf(const Ptr<User_copy>& copy, int32_t ft)
{
    // Fight 0 is the first one of a stage; ReFightNext raises the number from there.
    const auto start = GameInfo::Copy2FightStart(copy, 0);
    start->ft = ft;
    return start;
}

/// Creates the data that a battle of the campaign starts with.
Ptr<FightStartCampaign> StartOf(const Ptr<User_copyactivity_campaign>& campaign, int32_t ft)
{
    const Ptr<Base_copyactivity_campaign> row = campaign->baseData();
    const auto start = New<FightStartCampaign>(row->chapter);
    // Has to come before the name is set below, because it also copies the row's own name to
    // start->name.
    TakeStage(*start, *row);
    start->ft = ft;
    start->id = row->id;
    start->name = fmt::format("Campaign{}", row->chapter); // also the name of the picture on the loading screen
    start->pauseTitle = row->name;
    start->conditionInfo = row->conditionInfo;
    start->describeInfo = row->info;
    start->scene = row->scene;
    start->enemyFight = row->fightAdvice;
    start->goldTotal = row->goldNum;
    start->goldRatio = row->goldDrop;
    start->data = campaign;
    return start;
}

/// Adds a pause of one second before each wave with a boss. `waves` contains the enemies of each wave: `{"1":[{"id":2101}]}`.
std::string WithBossPauses(json::object waves)
{
    constexpr int32_t boss = 2;
    // The keys are collected first, as inserting into the object while looping over it could
    // invalidate the iterators.
    std::vector<std::string> strong;
    for (const auto& [key, wave] : waves) {
        // Entries without an id, or with an id that has no row in Base_enemy, count as ordinary
        // enemies.
        const bool hasBoss = wave.is_array() && std::ranges::any_of(wave.get_array(), [](const json::value& entry) {
            const json::value* id = entry.is_object() ? entry.get_object().if_contains("id") : nullptr;
            const Ptr<Base_enemy> row = id ? Rows<Base_enemy>().Find(values::ParsedInt(*id)) : nullptr;
            return row && row->enemyType == boss;
        });
        if (hasBoss)
            strong.emplace_back(key);
    }
    // If wave "1" has a boss, the object gains "s1":{"startWait":1} beside it. An "s1" that exists
    // already is replaced.
    for (const std::string& key : strong)
        waves["s" + key] = { { "startWait", 1 } };
    return json::serialize(waves);
}

/// Creates the data for a side story. Its own hero fights, and none of the player's.
Ptr<FightStartGaiden> StartOf(const Ptr<User_copyactivity_outcast>& outCast, int32_t ft)
{
    const Ptr<Base_copyactivity_outcast> row = outCast->baseData();
    const auto start = New<FightStartGaiden>();
    TakeStage(*start, *row);
    start->ft = ft;
    start->id = row->id;
    start->pauseTitle = row->name;
    start->conditionInfo = row->conditionInfo;
    start->nextPass = row->nextPass;
    start->gold = row->gold;
    start->isPass = outCast->isPass;
    start->SetLastPassMission(outCast->starMissionStatus);
    start->fightEndTips = row->FightEndTipList();
    start->data = outCast;
    const auto hero = New<User_pet>();
    hero->pid = row->pid;
    hero->lv = row->battleLv;
    // The second argument grows by one for every five battle levels: 23 gives 1 + 23 / 5 = 5, and
    // levels below 5 give 1.
    hero->skillNormal = User_pet::BaseSkill2User(hero->BasePet()->skillProperty, 1 + row->battleLv / 5);
    int32_t button = 0; // the first skill is the normal attack
    for (const Ptr<User_skill>& skill : hero->Skills())
        skill->pos = button++;
    hero->forceFirstControlRole = true; // the player controls it although it isn't the player's own role
    start->pets = { hero };
    // LoadBattleScene adds the lieutenants in this mode too, so the list must be empty to keep
    // them out of the story.
    start->lieutenants.clear();
    return start;
}

}

// Starting battles.

void GameInfo::LoadBattleScene(Ptr<FightStartPve> start)
{
    if (isLoadFight())
        return;
    // Must precede the steps below: it empties the role lists and destroys the missions of the
    // last battle, which are then filled again, and it sets the fightSType that is read further
    // down.
    Begin(start);
    const FightStartTypeEnum mode = start->Type();
    // For Famous, gameBattleInfo stays null, as Begin has left it.
    if (mode != FightStartTypeEnum::Famous)
        gameBattleInfo = New<GameBattleInfo>(start->name, DataPort::user->GetUser()->uid, DataPort::user->GetUser()->name);
    if (mode != FightStartTypeEnum::Tower && mode != FightStartTypeEnum::Arena)
        FightMission::InitData(start->listStarMission);
    AddRole(start->pets, listRole, "Role");
    // Tower heroes get their tower properties once their data exists. Neither the tower nor the
    // arena adds lieutenants.
    if (mode == FightStartTypeEnum::Tower) {
        for (const Ptr<FightRoleVo>& role : listRole)
            role->SetTowerProperty();
    } else if (mode != FightStartTypeEnum::Arena) {
        AddRole(start->lieutenants, listLieutenantRole, "Role");
    }
    // The opponent is built from its row in the tables, at the player's own level. An unknown pid
    // gives null, and then no enemy is added.
    if (const Ptr<FightStartFamous> famous = fightSType->fightStartFamous()) {
        if (const Ptr<FightRoleVo> hero = GetEnemyFightData(famous->pid, DataPort::user->Lv(), /*spawnIndex=*/-1, "enemy"))
            listEnemy.push_back(hero);
    } else if (mode == FightStartTypeEnum::Arena) {
        AddRole(netUserPet[0], listEnemy, "enemy"); // 0: the opponent in the arena
    }
    // Comes after AddRole, because it changes the hero whom AddRole has marked as the first one
    // under the player's control.
    SetFrontData(start->frontData);
    Enter(start);
}

/// Opens the loading screen, and loads the battle's manager.
void GameInfo::Enter(const Ptr<FightStartTypeVo>& start)
{
    // The kind of loading screen must be set before LoadingScreen() is asked for it. Without a
    // screen, the battle loads all the same.
    UICache::ClearCache();
    InGameManager::SetLoadUI(start->loadScreen);
    if (const Ref<LoadProgressUI> screen = InGameManager::LoadingScreen())
        start->ShowOn(*screen);
    InGameManager::LoadBattleScene(start->manager);
}

/// Discards the data of the previous battle, and stores that of the new one.
void GameInfo::Begin(Ptr<FightStartTypeVo> start)
{
    Forget();
    // Forget doesn't reset this flag, so it can still be read after the battle has been closed,
    // until the next one begins.
    isFirstLost = false;
    fightSType = New<FightStartType>(std::move(start));
    above::town->KeepPlace();
    // The manager survives the change of scenes, so one that exists already is used again.
    if (!RPN::RPNManager::IsValid())
        RPN::RPNManager::CreateInstance(/*dontDestroyOnLoad=*/true);
}

/// Discards the result, rewards and fighters of a battle.
void GameInfo::Forget()
{
    // Runs both when a battle begins and when one is closed. It leaves listAwards alone, because
    // callers fill that list before Begin runs, and netUserPet, because the teams are kept after a
    // battle.
    fightState_ = -1;
    isWardLost_ = false;
    gameBattleInfo = nullptr;
    awardsNumDic_.clear();
    awardsNum.clear();
    FightMission::Destroy();
    listRole.clear();
    listLieutenantRole.clear();
    listEnemy.clear();
}

const FightStartTypeVo& GameInfo::Started()
{
    // Static, because a reference to it is returned. The other reference points into the start
    // object that fightSType holds, so don't keep it beyond CloseBattleScene.
    static const FightStartTypeVo none;
    return fightSType && fightSType->fightStartType ? *fightSType->fightStartType : none;
}

void GameInfo::LoadBattleScene(Ptr<User_copy> copy, int32_t ft) { LoadBattleScene(StartOf(copy, ft)); }
void GameInfo::LoadBattleScene(Ptr<User_copyactivity_outcast> outCast, int32_t ft) { LoadBattleScene(StartOf(outCast, ft)); }

void GameInfo::LoadBattleScene(Ptr<User_copyactivity_campaign> campaign, int32_t ft)
{
    // LoadBattleScene checks this again, but here it also protects the listAwards of the running
    // battle from being overwritten.
    if (isLoadFight())
        return;
    // A text such as "a&b" gives two rewards, which AddAwardNum counts under the indexes 0 and 1.
    if (const std::string awards = campaign->baseData()->halfway; !awards.empty())
        listAwards = values::Split(awards, '&');
    LoadBattleScene(StartOf(campaign, ft));
}

void GameInfo::LoadBattleScene(Ptr<User_copyactivity_reward> reward, int32_t ft)
{
    const auto start = New<FightStartReward>();
    start->ft = ft;
    start->indexStr = reward->indexStr();
    // Without a row, these fields keep their defaults. The enemies come from the bounty itself and
    // are set in either case.
    if (const Ptr<Base_rewardorder_fight> row = reward->battlefight()) {
        start->name = row->name;
        start->conditionInfo = row->conditionInfo;
        start->battleLv = row->battleLv;
        start->time = row->passTime;
        start->battleData = "Chapter_Reward" + row->RandomBattleData();
    }
    start->enemyFight = reward->enemyFight;
    start->jsonData = WithBossPauses(reward->enemyDataJson());
    start->battleDataSetting = reward->battleDataSetting();
    start->data = reward;
    LoadBattleScene(start);
}

void GameInfo::LoadArenaBattleScene(Ptr<FightStartArena> arena)
{
    // Checked before the caller's object is changed, so a refused start leaves it as it was.
    if (isLoadFight())
        return;
    // A player without a ladder entry gets rank 0.
    arena->mRank = DataPort::ladder->userLadder ? DataPort::ladder->userLadder->rank : 0;
    arena->battleData = "Chapter_Arena";
    arena->outFight = true;
    // The opponent's heroes must be in netUserPet[0] by now, as the arena branch reads them from
    // there.
    LoadBattleScene(arena);
}

void GameInfo::LoadLadderBattleScene()
{
    if (isLoadFight())
        return;
    // Returns at once; the battle begins only in the callback. Both teams are read there too, so
    // netUserPet must be filled by the time the answer arrives.
    SocketController::api("LadderHigh.battleBegin", {}, [](const json::object&) {
        // Another battle may have started while the request was under way.
        if (isLoadFight())
            return;
        const auto start = New<FightStartLadder>();
        // Only the first hero of team 2 counts for the enemy's displayed strength; without one it
        // is 0.
        const Ptr<User_pet> enemy = LeaderOf(2);
        start->enemyFight = enemy ? enemy->FightPower() : 0;
        const Ptr<Base_ladder_high> row = DataPort::ladderCompetitionPort->BaseLadderHigh();
        start->battleData = row && !row->battleData.empty() ? row->battleData : "Chapter_Arena";
        start->time
            = DataPort::ladderCompetitionPort->BaseLadderHighAdd() ? DataPort::ladderCompetitionPort->BaseLadderHighAdd()->fightTime : 0;
        // If no team was set for player 1, the heroes whom the player has lined up for fights are
        // used.
        start->pets = netUserPet[1].empty() ? DataPort::pet->GetUserPetsForFight() : netUserPet[1];
        // Begin and Enter are called directly, without LoadBattleScene. So this mode has no
        // gameBattleInfo, missions or lieutenants.
        Begin(start);
        AddRole(start->pets, listRole, "Role");
        AddRole(netUserPet[2], listEnemy, "enemy");
        Enter(start);
    });
}

// The team grows as needed but never shrinks. Index 2 in an empty team gives three places, of
// which 0 and 1 are null until they are set. A negative index counts as 0.
void GameInfo::SetNetUserPet(int32_t actorNumber, int32_t index, Ptr<User_pet> pet)
{
    FightStartTypeVo::Heroes& team = netUserPet[actorNumber];
    team.resize(std::max(team.size(), size_t(std::max(index, 0)) + 1));
    team[size_t(std::max(index, 0))] = std::move(pet);
}

Ptr<User_pet> GameInfo::LeaderOf(int32_t actorNumber)
{
    // Searches with find, as the operator [] would add an empty team for an unknown number. The
    // result is also null if the first place of the team hasn't been set yet.
    const auto team = netUserPet.find(actorNumber);
    return team == netUserPet.end() || team->second.empty() ? nullptr : team->second.front();
}

// Starting another battle directly after one.

void GameInfo::ReFight(Ptr<FightStartPve> start)
{
    // Without this, fightSType would still be set and the new start would be refused.
    CloseBattleScene(/*isReFight=*/true);
    // The routine runs on the Singleton's object, because the objects of the battle have just been
    // destroyed.
    const Ref<Singleton> lasting = Singleton::Instance();
    lasting->object->Start(lasting->LoadBattleScene(std::move(start)));
}

void GameInfo::ReFight(Ptr<User_copy> copy, int32_t ft) { ReFight(StartOf(copy, ft)); }
void GameInfo::ReFight(Ptr<User_copyActivity> copy) { ReFight(Copy2FightStart(std::move(copy), 0)); }
void GameInfo::ReFight(Ptr<User_copyactivity_outcast> outCast, int32_t ft) { ReFight(StartOf(outCast, ft)); }
void GameInfo::NextTower(Ptr<FightStartTower> start) { ReFight(std::move(start)); }

void GameInfo::ReFightNext()
{
    // Uses the object of the last battle again, so only the number of the fight changes, for
    // example from 0 to 1. That battle must have been started with a FightStartPve.
    const Ptr<FightStartPve> start = FightStartType::fightStartTypeLast.As<FightStartPve>();
    ++start->fightId;
    ReFight(start);
}

// Stages of dungeons.

Ptr<FightStartCommon> GameInfo::Copy2FightStart(Ptr<User_copy> copy, int32_t fightId)
{
    const Ptr<Base_copy> row = copy->baseData();
    const auto start = New<FightStartCommon>();
    TakeStage(*start, *row);
    start->id = row->id;
    start->fightId = fightId;
    start->isPass = copy->isPass;
    start->oldLv = DataPort::user->Lv();
    start->conditionInfo = row->conditionInfo;
    start->nextPass = row->nextPass;
    // Passes on which star missions were already fulfilled before this battle.
    start->SetLastPassMission(copy->starMissionStatus);
    start->jsonData = row->enemyData;
    start->enemyFight = row->fightAdvice;
    start->gold = row->gold;
    start->warnTip = row->warnTip;
    start->newEnemysTip = row->newEnemysTip;
    start->copyType = row->type;
    // In stages of other types, SetFrontData gets the field's default, and not the row's text.
    if (row->type == Base_copy::TYPE_MAIN)
        start->frontData = row->frontData;
    start->data = copy;
    return start;
}

Ptr<FightStartCommon> GameInfo::Copy2FightStart(Ptr<User_copyActivity> copy, int32_t fightId)
{
    constexpr int32_t boarHunt = 4; // this activity has its own line-up
    const Ptr<Base_copyActivity> row = copy->baseData();
    const auto start = New<FightStartCommon>();
    // All other activities keep the line-up that a new FightStartCommon comes with.
    if (row->part == boarHunt)
        start->pets = DataPort::pet->GetUserPetsInPosition(FormationType::PIG);
    start->isAct = true;
    start->id = row->id;
    start->fightId = fightId;
    start->name = start->pauseTitle = row->name;
    start->conditionInfo = row->conditionInfo;
    start->nextPass = row->nextPass;
    start->listStarMission = row->listStarMission();
    start->SetLastPassMission(copy->starMissionStatus);
    start->data = copy;
    return start;
}

// Gold and rewards found during a battle

void GameInfo::AddAwardNum(int32_t id)
{
    // Finds don't count without a battle, in a battle without halfAward, or if no rewards were
    // listed.
    if (!fightSType || !Started().halfAward || listAwards.empty())
        return;
    // The first find creates a zero for each reward, and later calls change nothing here. With
    // three rewards, finding index 1 first gives {0, 1, 0}. An id outside the list is ignored.
    awardsNum.resize(listAwards.size());
    if (id >= 0 && size_t(id) < awardsNum.size())
        ++awardsNum[size_t(id)];
}

int32_t GameInfo::AddEnemyGold(int32_t enemyType)
{
    // Counts enemies and not gold; GetTotalAward multiplies by the worth of each type when it is
    // asked.
    if (Started().halfAward && Started().goldTypeDic.contains(enemyType))
        ++awardsNumDic_[enemyType];
    return GetTotalAward();
}

int32_t GameInfo::GetTotalAward()
{
    // If type 1 is worth 50 and was found three times, and type 2 is worth 200 and was found once,
    // the total is 350. The sum has 64 bits, so that the products don't overflow before the
    // conversion.
    int64_t gold = 0;
    for (const auto& [type, count] : awardsNumDic_) {
        if (const auto worth = Started().goldTypeDic.find(type); worth != Started().goldTypeDic.end())
            gold += int64_t(worth->second) * count;
    }
    return values::ToWhole(double(gold));
}

int32_t GameInfo::GetTotalAwardNum()
{
    // Adds up the enemies of all types: three of one and one of another give 4.
    int32_t number = 0;
    for (const auto& [type, count] : awardsNumDic_)
        number += count;
    return number;
}

// The end.

void GameInfo::CloseBattleScene(bool isReFight)
{
    // Comes before the check for a battle, so a room is left even if its battle never began to
    // load. The flag is cleared in the same step, so a second call doesn't disconnect again.
    if (std::exchange(M_Utility::isNetGame, false)) {
        M::Common::NetworkManager::EndLoading();
        TheWorld().Get<Rooms>().Disconnect(Leaving::ForGood);
    }
    if (ApplicationManager::IsValid())
        ApplicationManager::I()->SetGarbageCollectorGCMode(GCMode::Enabled);
    // Ends a repeated call here. The code below relies on fightSType being set.
    if (!isLoadFight())
        return;
    gameBattleInfo = nullptr;
    // Each manager is checked on its own, because a battle may be closed while it is still
    // loading.
    if (InGameManager::IsValid()) {
        InGameManager::I()->CleanPlayer();
        InGameManager::I()->object->Destroy();
    }
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->object->Destroy();
    if (const Ref<Hatchpen> enemies = Hatchpen::Find(ConstUtility::POOLENEMYPOOL))
        enemies->object->Destroy();
    Forget();
    // The callback is copied before the start object is released. From here on, isLoadFight() is
    // false.
    const auto leave = std::exchange(fightSType, nullptr)->fightStartType->leave;
    if (FixedMirrorManager::IsValid())
        FixedMirrorManager::I()->ResetFixedMirror();
    // The battle's objects are destroyed first, because this also unloads assets that are still in
    // use.
    LoadManager::UnloadAssetBundleGroup(ConstUtility::BUNDLEKEY_BATTLEASSET, /*unloadAllLoadedObjects=*/true);
    LoadManager::UnloadAllEmptyGroupAssetBundle(/*unloadAllLoadedObjects=*/true, /*resourcesUnload=*/true);
    // Taken out before a rematch as well, so a return screen applies to a single battle.
    const FightReturnVo back = std::exchange(fightReturnVo, {});
    if (isReFight)
        return;
    // The callback of the mode takes precedence over fightReturnVo. It runs last, when all data of
    // the battle is gone, so it may start something new.
    if (leave)
        leave();
    else
        MainController::loadMainSceneF(back.viewName, back.data, MainController::InCityType::FIGHT);
}

}
