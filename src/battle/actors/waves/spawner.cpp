/*
 * Runs one wave of fighters as a state machine with four flags: active, open, started and ended.
 * OnFrame drives Run, which first waits for tips, time, plot and scene, then refills and spawns
 * the formation, tests for the end, and closes the spawner in a later step. Flags change through
 * Set, which in a room acts on the server alone and passes the value to all machines. The wave
 * draws on tempFormation, a working copy of the fighters still to come, while SpawnItemList holds
 * those who have appeared. Waves are chained by index through the SpawnManager, so spawners must
 * be registered before they are looked up.
 */
#include "battle/actors/waves/spawner.h"

#include "battle/actors/things/obstacles.h"
#include "battle/actors/things/trap.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/arrowcontroller.h"
#include "battle/net/utility.h"
#include "core/above/plots.h"
#include "core/action.h"
#include "core/globaldata.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"
#include "platform/story/story.h"
#include "platform/values/lists.h"

DESCRIBE(Tidewell::TidewellScript, spawnIndex, enemies, spawnFormation, plot, sceneName, autoLoadScene, delayLoadTime,
    requireExterminateEffect, waveIndex, autoActive, isTheLastWave, isDestroyOnWaveEnd, isFriend, isInvincible, isEndIfAllPointOpen,
    isEndIfAllItemDisable, isAutoResetAi, ignoreArrow, isJump, useConditions, waitStartTime, waitFirstSpawnerTime, openNextOnStart,
    openNextOnComplete, openNextOnEnd, openNextOnStartWaitTime, spawnCountdown, spawnCount, trackSpawnedObjects, useRandomPoint,
    useOpenSpawnPoints, resetSpawnPointTime, useWaveSpawning, resetWaveValuesAfterTime, maxWaveCount, waveResetTime, useMaxSpawns,
    maxSpawnerSpawns, minSpawnerSpawns, UseWarning, WarningOnce, WarningPlayer, WarningAmount, WarningPercent, WarningInterval,
    WarningSpawnList, UseLeader, UseEventOnStart, UseEventOnEnd, nextList, EventList, nextSpawnList, endsAfter, beforeSpawnEndCanEnd,
    GuidePoint)
REMOTE(Tidewell::TidewellScript, RumqRPC_SetState, Master, uint8_t, bool)

using M::Battle::Character, M::Battle::GameInfo, M::Battle::InGameManager, M::Battle::SpawnManager;

namespace Tidewell {

/// Finds the spawn points below this object, and registers the spawner with the battle's SpawnManager.
void TidewellScript::OnStart()
{
    points_ = object->FindAll<TidewellPointCheck>();
    const std::vector<Ref<TidewellGuide>> guides = object->FindAll<TidewellGuide>();
    // A guide point that has been set by hand takes precedence; otherwise the first guide found
    // below this object is used.
    if (!GuidePoint && !guides.empty())
        GuidePoint = guides.front();
    if (const Ref<story::Story> story = sceneName.empty() ? nullptr : world.Find<story::Story>())
        story->told.Add(*this, &TidewellScript::OnTold);
    SpawnManager::Get().AddTidewellScript(*this);
}

void TidewellScript::OnDestroy()
{
    if (SpawnManager::IsValid())
        SpawnManager::I()->RemoveTidewellScript(*this);
}

// Set-up

void TidewellScript::InitFormationJson(const json::value& from)
{
    // From here on formation_ has a value, even if the JSON is not an array or is empty. Whole
    // then returns that empty list and no longer falls back to spawnFormation.
    formation_.emplace();
    for (const json::value& entry : from.is_array() ? from.get_array() : json::array())
        formation_->emplace_back(entry);
    InitFormation();
}

void TidewellScript::InitSpawnJson(const json::object& from)
{
    const auto flag = [&from](std::string_view key, bool& to) {
        // A missing key leaves the setting as it is, while a value other than 1 switches it off.
        if (const json::value* value = from.if_contains(key))
            to = values::ParsedInt(*value) == 1;
    };
    flag("auto", autoActive);
    flag("last", isTheLastWave);
    if (const json::value* wait = from.if_contains("startWait")) {
        // Without this, IsWaiting would skip the start time. It also switches on the waits for the
        // plot and the scene.
        useConditions = true;
        waitStartTime = values::ParsedFloat(*wait);
    }
    if (const json::value* next = from.if_contains("nextList")) {
        nextList = values::TextForm(*next);
        // The old links would otherwise stay in use until FindNext runs. The indexes are not
        // resolved here, because the spawners they name may not have registered yet.
        nextSpawnList.clear();
    }
}

/// Finds the spawners that `nextList` names.
void TidewellScript::FindNext()
{
    // Without indexes, the links already in nextSpawnList stay valid.
    if (nextList.empty())
        return;
    nextSpawnList.clear();
    for (const int32_t index : values::Numbers(nextList)) {
        const Ref<TidewellScript> spawner = SpawnManager::Get().GetTidewellScript(index);
        // Unknown indexes are skipped and repeated ones are taken once, in the order of the list.
        if (spawner && std::ranges::find(nextSpawnList, spawner) == nextSpawnList.end())
            nextSpawnList.push_back(spawner);
    }
}

TidewellScript::Formation TidewellScript::Whole() const
{
    // Fighters from the stage data come first, then the named formation; with neither, the list is
    // empty.
    if (formation_ || spawnFormation.empty())
        return formation_.value_or(Formation());
    return formations.Get(spawnFormation)->DataList;
}

void TidewellScript::InitFormation()
{
    // Works on a copy, so the source stays complete and each further wave can be refilled from it.
    tempFormation = Whole();
    const std::string tree = formation_ || spawnFormation.empty() ? "" : formations.Get(spawnFormation)->FormationAiTemplet;
    for (FormationData& entry : tempFormation) {
        entry.spawnIndex = spawnIndex;
        if (!entry.mData)
            entry.mData = GameInfo::GetEnemyFightData(entry, isFriend ? "Role" : "enemy");
        // An entry without combat data stays in the list, but gets neither a template nor a
        // behaviour tree here.
        if (!entry.mData)
            continue;
        if (entry.templet.empty())
            entry.templet = entry.mData->name;
        // The entry's own tree wins, then the one from its combat data, then the formation's
        // FormationAiTemplet.
        if (entry.aiTree.empty())
            entry.aiTree = entry.mData->aiData ? entry.mData->aiData->name : tree;
    }
}

// States

void TidewellScript::Set(State state, bool value)
{
    // In a room, the server alone decides. The other machines may call this freely, but their
    // flags change when the message arrives.
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    RoomView* view = M_Utility::isNetGame ? RoomView::Of(*object).Get() : nullptr;
    room::Everywhere(view, room::To(room::To::All).Buffered(), *this, &TidewellScript::RumqRPC_SetState, uint8_t(state), value);
}

void TidewellScript::RumqRPC_SetState(uint8_t state, bool value)
{
    // The order must match the values of State, because Set sends the state as a plain number.
    // Numbers beyond the end are ignored.
    bool* const flags[] { &isActive, &isOpen, &isStartSpawn, &isEndSpawn };
    // The old values are kept so that Begin and OnWavesOver react to a change from false to true,
    // and a repeated message has no further effect.
    const bool wasStarted = isStartSpawn, wasEnded = isEndSpawn;
    if (state < std::size(flags))
        *flags[state] = value;
    constexpr const char* names[] { "active", "open", "started", "ended" };
    if (GlobalData::I()->debugSpawnScriptInfo && state < std::size(names))
        spdlog::info("wave {} {}: {}", spawnIndex, names[state], value);
    if (isStartSpawn && !wasStarted)
        Begin();
    if (isEndSpawn && !wasEnded && isTheLastWave && InGameManager::IsValid() && SpawnManager::Get().IsSpawnEnd())
        InGameManager::I()->OnWavesOver();
}

/// Runs the spawner while it is open and active.
void TidewellScript::OnFrame()
{
    if (!isOpen)
        return;
    if (!isActive && autoActive)
        Set(State::Active, true);
    // autoActive is tested as well because Set does nothing on a machine that isn't the server;
    // such a machine can run its waits before the active flag reaches it.
    if (isActive || autoActive)
        Run(world.clock.Delta());
}

bool TidewellScript::IsWaiting(float seconds)
{
    // The tip is looked up in the first call, which returns true in any case, so a wave starts one
    // step later at the earliest. If warnTip lists this spawner's index, the wave is held until
    // the receiver of the message calls the action it was given.
    if (!std::exchange(hasTestedTip_, true)) {
        const std::vector<std::string> warned = values::Split(GameInfo::warnTip());
        hasWarningTip_ = std::ranges::find(warned, std::to_string(spawnIndex)) != warned.end();
        if (hasWarningTip_) {
            const Action<> shown([self = Ref<TidewellScript>(*this)] {
                if (self)
                    self->hasWarningTip_ = false;
            });
            // Without a listener, nobody would call `shown`, and the wave would never begin.
            if (MessageBus::IsHeard(ConstUtility::MESSAGEWARNINGIP))
                MessageBus::SendMessage(ConstUtility::MESSAGEWARNINGIP, shown);
            else
                hasWarningTip_ = false;
        }
        return true;
    }
    if (hasWarningTip_)
        return true;
    // Once the wave has started, nothing here holds it up except a warning tip. Without
    // useConditions, the start time, the plot and the scene are all skipped.
    if (isStartSpawn || !useConditions)
        return false;
    timer_ += seconds;
    // The order matters, as each test runs only when the one before it has passed. The plot begins
    // after the start time, and the scene delay counts after the plot. With waitStartTime 5,
    // delayLoadTime 2 and no plot, the scene is requested after about 7 seconds.
    if (timer_ < waitStartTime || IsTellingPlot() || IsChangingScene(seconds))
        return true;
    // Run uses the same timer for the first fighters, so their delay must begin at zero.
    timer_ = 0;
    return false;
}

/// Plays the spawner's plot, and returns true until it has ended. The plot of the first wave has already been played before the fight.
bool TidewellScript::IsTellingPlot()
{
    if (plot.empty() || plotIsPlayed)
        return false;
    // The plot is started once; later steps keep waiting until its callback sets plotIsPlayed.
    if (std::exchange(hasBegunPlot_, true))
        return true;
    above::plots->Play(plot, {}, [self = Ref<TidewellScript>(*this)] {
        if (self)
            self->plotIsPlayed = true;
    });
    return true;
}

/// Asks the story to load the wave's scene after a delay. Returns true until the scene is loaded.
bool TidewellScript::IsChangingScene(float seconds)
{
    if (sceneName.empty() || sceneIsLoad_)
        return false;
    // With autoLoadScene off, the spawner requests nothing and waits until the story reports the
    // scene as loaded.
    if (!autoLoadScene || hasAskedForScene_)
        return true;
    sceneTimer_ += seconds;
    if (sceneTimer_ < delayLoadTime)
        return true;
    hasAskedForScene_ = true;
    const Action<> load([story = world.Find<story::Story>(), command = fmt::format("BattleLoadNewScene({})", sceneName)] {
        if (story)
            story->Play(command);
    });
    // A listener receives the load action and decides when to call it. Without one, the action
    // must run here, or the wave would wait for a scene that nobody requested.
    if (requireExterminateEffect && MessageBus::IsHeard(ConstUtility::MESSAGEEXTERMINATE))
        MessageBus::SendMessage(ConstUtility::MESSAGEEXTERMINATE, load);
    else
        load();
    return true;
}

/// Called for each event of the story. One of them reports that the wave's scene has been loaded.
void TidewellScript::OnTold(const std::string& message)
{
    // Once set, the flag stays set, whatever the story reports later. For a sceneName of Harbor,
    // the expected message is "Level Harbor Load".
    sceneIsLoad_ = sceneIsLoad_ || message == fmt::format("Level {} Load", sceneName);
}

/// Announces the new kind of enemy that comes with this spawner, if there is one: "3|2101" is enemy 2101 from spawner 3. Called once on
/// each machine of a room.
void TidewellScript::Begin()
{
    for (const std::string& tip : values::Split(GameInfo::newEnemysTip())) {
        if (values::EntryOfAll(tip, 0, '|') != std::to_string(spawnIndex))
            continue;
        const std::string name(values::EntryOfAll(tip, 1, '|'));
        if (!name.empty())
            MessageBus::SendMessage(ConstUtility::MESSAGENEWENEMY, name);
        break;
    }
}

/// Runs one step of the wave: starts it, brings its fighters, and closes it when it is over.
void TidewellScript::Run(float seconds)
{
    if (IsWaiting(seconds))
        return;
    // On a machine that isn't the server this changes nothing, and the test of isStartSpawn below
    // stops the step until the server's message arrives.
    if (!isStartSpawn)
        Set(State::Start, true);
    // The end is set by TestEnd at the close of a step, so the closing work falls to a later one.
    if (isEndSpawn)
        return Close();
    if (!isStartSpawn)
        return;

    if (UseEventOnStart && !std::exchange(hasToldStart_, true))
        TellEvents("OnSpawnBegin");
    // Once the timer has passed the wait time, this block is not entered again, so the next wave
    // is opened from here at most once.
    if (openNextOnStart && openNextTimer_ <= openNextOnStartWaitTime && !hasOpenedNext_) {
        openNextTimer_ += seconds;
        if (openNextTimer_ >= openNextOnStartWaitTime)
            OpenNextWave();
    }
    // A maxWaveCount below 1 means waves without limit. A refill needs all spawn points open and,
    // if the settings ask for it, enough time since the last one and no living fighters.
    if (useWaveSpawning && (maxWaveCount < 1 || currentWave_ < maxWaveCount)) {
        waveTimer_ += seconds;
        if ((!resetWaveValuesAfterTime || waveTimer_ > waveResetTime) && (!useMaxSpawns || tmpSpawnCount < 1) && IsAllSpawnPointOpen()) {
            waveTimer_ = 0;
            ++currentWave_;
            InitFormation();
        }
    }
    // At the limit the step ends here: the spawn timer stands still, and neither the end nor the
    // alarm is tested until a fighter is gone.
    if (useMaxSpawns && tmpSpawnCount >= maxSpawnerSpawns) {
        isFilling_ = false;
        return;
    }
    timer_ += seconds;
    // A negative spawnCountdown switches spawning off. The first attempt waits for
    // waitFirstSpawnerTime, later ones for spawnCountdown.
    if (spawnCountdown >= 0 && timer_ >= (hasSpawned_ ? spawnCountdown : waitFirstSpawnerTime)) {
        Spawn();
        hasSpawned_ = true;
    }
    if (hasSpawned_)
        TestEnd();
    WarningNextWave(seconds);
}

/// The wave ends when all its fighters have come and, depending on its settings, have also been defeated.
void TidewellScript::TestEnd()
{
    const bool arePointsFree = !isEndIfAllPointOpen || IsAllSpawnPointOpen();
    // With waves without limit this stays false, so such a spawner doesn't end by itself.
    const bool areWavesOver = !useWaveSpawning || (maxWaveCount >= 1 && currentWave_ >= maxWaveCount);
    const bool hasAllCome = !HasItem();
    // The indexes are resolved at the first test and the text is emptied, so they are added once.
    // An index without a spawner counts as ended below.
    for (const int32_t index : values::Numbers(std::exchange(endsAfter, "")))
        beforeSpawnEndCanEnd.push_back(SpawnManager::Get().GetTidewellScript(index));
    const bool mayEnd = std::ranges::all_of(beforeSpawnEndCanEnd, [](const auto& other) { return !other || other->isEndSpawn; });
    const bool isFinished = arePointsFree && areWavesOver && hasAllCome && mayEnd;
    // isFinished means that nobody is left to come; with isEndIfAllItemDisable, the end also waits
    // until the living fighters are gone.
    const bool isEnded = isFinished && (!isEndIfAllItemDisable || tmpSpawnCount < 1);
    // Sends changes only, as a message would otherwise go to the whole room in each step.
    if (isEnded != isEndSpawn)
        Set(State::End, isEnded);
    if (isFinished && !isTheLastWave && isJump && M::Battle::ArrowController::IsValid())
        M::Battle::ArrowController::I()->HideAll();
}

// Next waves, alarms and events

void TidewellScript::OpenNextWave()
{
    FindNext();
    // The empty list is tested first, so a call that finds no next wave doesn't use up the single
    // opening.
    if (nextSpawnList.empty() || std::exchange(hasOpenedNext_, true))
        return;
    for (const Ref<TidewellScript>& next : nextSpawnList) {
        // This makes the next spawner active but doesn't open it; OnFrame still does nothing there
        // while isOpen is false.
        if (next)
            next->Set(State::Active, true);
    }
}

/// Calls the fighters of the spawners in `WarningSpawnList` to the player when at most `WarningAmount` fighters of this one are left. With
/// `WarningPercent`, all of them must have appeared, and none may have more life than that.
void TidewellScript::WarningNextWave(float seconds)
{
    if (!UseWarning || (hasWarned_ && WarningOnce))
        return;
    warningTimer_ += seconds;
    if (warningTimer_ <= warningInterval_)
        return;
    warningTimer_ = 0;
    if (WarningPercent > 0 && GetCurTotal() > 0)
        return;
    // Missing fighters must go before the life test below, which uses each entry without checking
    // it.
    std::erase_if(SpawnItemList, [](const auto& fighter) { return !fighter || fighter->IsDied(); });
    const bool areHurt = WarningPercent <= 0
        || std::ranges::all_of(SpawnItemList, [this](const auto& fighter) { return fighter->GetHpPercent() * 100 <= WarningPercent; });
    // Without a percentage, fighters still to come count too: one alive and one to come make 2,
    // enough for a WarningAmount of 2. With WarningPercent 30, two living fighters at 30 and 10
    // percent raise the alarm, but one at 50 percent prevents it.
    const int32_t left = WarningPercent > 0 ? int32_t(SpawnItemList.size()) : tmpSpawnCount + GetCurTotal();
    if (areHurt && left <= WarningAmount) {
        hasWarned_ = true;
        const Ref<M::Battle::Player> player = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
        if (player) {
            MessageBus::SendMessage(ConstUtility::MESSAGEALARM,
                com::Oxbrel::Messages::AlarmTriggerMessage { .AlarmPosition = player->transform->WorldPosition(),
                    .AlarmPoint = WarningPlayer ? player->object : nullptr,
                    .IndexList = WarningSpawnList });
        }
    }
    // WarningInterval applies after the first alarm; until then the initial value of
    // warningInterval_ sets the pace.
    if (hasWarned_)
        warningInterval_ = WarningInterval;
}

/// Reports "OnSpawnBegin" or "OnSpawnEnd" to the story and to the objects of `EventList`. "Close" closes the events and traps among them.
void TidewellScript::TellEvents(std::string_view name)
{
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->Tell(fmt::format("{}:{}", name, spawnIndex)); // stories can wait for this event
    for (const Ref<GameObject>& listener : EventList) {
        if (!listener)
            continue;
        for (const Ref<M::Battle::BattleStageObject>& part : listener->FindAll<M::Battle::BattleStageObject>()) {
            if (name == "OnSpawnBegin")
                part->OnSpawnBegin();
            else if (name == "OnSpawnEnd")
                part->OnSpawnEnd();
            else if (auto* event = dynamic_cast<M::Battle::BaseSpawnEvent*>(part.Get()))
                event->Close();
            else if (auto* trap = dynamic_cast<M::Battle::BaseTrap*>(part.Get()))
                trap->Close();
        }
    }
}

/// Ends the wave: reports its end, opens the next ones and removes the spawner.
void TidewellScript::Close()
{
    // The last wave stays enabled after its end, so Close runs again in each step. The flag keeps
    // the event from being repeated.
    if (UseEventOnEnd && !std::exchange(hasToldEnd_, true))
        TellEvents("OnSpawnEnd");
    if (openNextOnEnd)
        OpenNextWave();
    Finish(/*isAtOnce=*/false);
}

void TidewellScript::CloseImmediate()
{
    // Stops OnFrame from running the wave further, which matters if the spawner's object outlives
    // this call.
    isOpen = false;
    TellEvents("Close");
    Finish(/*isAtOnce=*/true);
}

/// Removes the spawner, or disables it if its object must stay.
void TidewellScript::Finish(bool isAtOnce)
{
    SpawnItemList.clear();
    EnemyList.clear();
    if (isTheLastWave && !isAtOnce)
        return; // SpawnManager::IsSpawnEnd still needs its state
    if (isDestroyOnWaveEnd)
        object->Destroy();
    else
        Enabled(false);
}

void TidewellScript::KillEnemy()
{
    // Loops over a copy, so a death that changes EnemyList can't disturb the loop.
    for (const Ref<Character>& enemy : std::vector(EnemyList)) {
        if (enemy && !enemy->IsDied())
            enemy->DoKill({});
    }
}

// Queries

int32_t TidewellScript::GetCurTotal() const
{
    int32_t total = 0;
    for (const FormationData& entry : tempFormation)
        total += std::max(entry.mAmount, 0);
    return total;
}

bool TidewellScript::GetSpawnResult() const
{
    // Fighters still to come count as undefeated. A spawner with an empty formation and no living
    // fighters gives true.
    return GetCurTotal() == 0 && std::ranges::none_of(SpawnItemList, [](const auto& fighter) { return fighter && !fighter->IsDied(); });
}

OrderedMap<int32_t, int32_t> TidewellScript::GetEnemyTypeData() const
{
    OrderedMap<int32_t, int32_t> types;
    // Counts the whole formation, including fighters who have already appeared or died. Friends
    // contribute nothing, and neither do types below zero.
    for (const FormationData& entry : isFriend ? Formation() : Whole()) {
        const Ptr<FightRoleVo> data = entry.mData ? entry.mData : GameInfo::GetEnemyFightData(entry, "enemy");
        if (data && data->enemyType >= 0)
            types[data->enemyType] += entry.mAmount;
    }
    return types;
}

json::object TidewellScript::GetJsonSpawnData() const
{
    // Uses the keys that InitSpawnJson reads, and leaves out whatever is off or zero.
    json::object data;
    if (autoActive)
        data["auto"] = 1;
    if (isTheLastWave)
        data["last"] = 1;
    if (waitStartTime > 0)
        data["startWait"] = waitStartTime;
    std::vector<std::string> next;
    for (const Ref<TidewellScript>& spawner : nextSpawnList) {
        if (spawner)
            next.push_back(std::to_string(spawner->spawnIndex));
    }
    // Resolved spawners take precedence over the text, which is used while FindNext has not yet
    // found any.
    if (!next.empty())
        data["nextList"] = values::Join(next);
    else if (!nextList.empty())
        data["nextList"] = nextList;
    return data;
}

/// Describes the fighters that are left as a formation. With `isByLife`, wounded fighters are listed one by one with their life.
json::array TidewellScript::Remaining(bool isByLife) const
{
    json::array all;
    for (const FormationData& entry : tempFormation) {
        if (entry.mAmount > 0)
            all.push_back(entry.jsonDic());
    }
    for (const Ref<Character>& fighter : SpawnItemList) {
        const Ptr<FightRoleVo> data = fighter && !fighter->IsDied() ? fighter->fightRoleVo() : nullptr;
        if (!data)
            continue;
        const float life = fighter->OwnLife();
        // Such an entry has no amount; read back by FormationData, it stands for one fighter.
        if (isByLife && std::abs(life - fighter->LifePoints()) > 0.01f) {
            all.push_back(json::object { { "id", data->eid }, { "hp", int32_t(life) } });
            continue;
        }
        // Entries with a life value are passed over. With two fighters of id 2003 still to come
        // and one unhurt on the field, the existing entry rises to 3 instead of a second one being
        // added.
        const auto same = std::ranges::find_if(all, [&data](const json::value& entry) {
            return entry.get_object().contains("amount") && entry.get_object().at("id") == json::value(data->eid);
        });
        if (same == all.end())
            all.push_back(json::object { { "id", data->eid }, { "amount", 1 } });
        else
            same->get_object()["amount"] = same->get_object()["amount"].to_number<int32_t>() + 1;
    }
    return all;
}

}
