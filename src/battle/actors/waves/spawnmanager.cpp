#include "battle/actors/waves/spawnmanager.h"

#include "battle/actors/things/trap.h"

#include "battle/actors/waves/enemytracker.h"
#include "platform/values/numbers.h"
#include "presentation/scene/playabledirectorcontroller.h"

DESCRIBE(M::Battle::SpawnManager)

namespace M::Battle {

void SpawnManager::AddTidewellScript(Spawner spawner)
{
    if (spawner && std::ranges::find(allTidewellScript, spawner) == allTidewellScript.end())
        allTidewellScript.push_back(spawner);
}

void SpawnManager::RemoveTidewellScript(const Tidewell::TidewellScript& spawner)
{
    std::erase_if(allTidewellScript, [&spawner](const Spawner& each) { return !each || each.Get() == &spawner; });
}

SpawnManager::Spawner SpawnManager::GetTidewellScript(int32_t index) const
{
    const auto found = std::ranges::find_if(allTidewellScript, [index](const Spawner& each) { return each && each->spawnIndex == index; });
    return found == allTidewellScript.end() ? nullptr : *found;
}

// Keys of `enemyData` that are numbers hold the formation of that wave; those with a character before the number hold its settings.
void SpawnManager::Read(const json::object& enemyData)
{
    Spawner first, last;
    bool hasLast = false;
    for (const auto& [key, value] : enemyData) {
        const std::optional<int32_t> formation = values::FindNumber<int32_t>(key);
        const std::optional<int32_t> index = formation ? formation
            : key.empty()                              ? std::nullopt
                                                       : values::FindNumber<int32_t>(std::string_view(key).substr(1));
        if (!index) {
            spdlog::warn("enemyData: '{}' names no spawner", std::string_view(key));
            continue;
        }
        for (const Spawner& spawner : allTidewellScript) {
            if (!spawner || spawner->spawnIndex != *index)
                continue;
            if (formation) {
                spawner->InitFormationJson(value);
                first = first ? first : spawner;
                if (!last || !spawner->tempFormation.empty()) // `enemyData` also names spawners that have no fighters
                    last = spawner;
            } else if (const json::object* settings = value.if_object()) {
                spawner->InitSpawnJson(*settings);
                hasLast |= spawner->isTheLastWave;
            }
        }
    }
    for (const Spawner& spawner : allTidewellScript) {
        if (spawner && spawner->tempFormation.empty())
            spawner->InitFormation(); // it may have a formation in its template
    }
    if (first)
        first->autoActive = true;
    if (last && !hasLast)
        last->isTheLastWave = true;
}

void SpawnManager::OpenAllSpawn()
{
    for (const Spawner& spawner : allTidewellScript)
        spawner->Set(Tidewell::TidewellScript::State::Open, true);
}

void SpawnManager::CloseAllSpawn()
{
    for (const Spawner& spawner : allTidewellScript)
        spawner->isOpen = false;
}

void SpawnManager::CloseAllSpawnImmediate()
{
    for (const Spawner& spawner : std::vector(allTidewellScript.rbegin(), allTidewellScript.rend())) {
        if (spawner)
            spawner->CloseImmediate();
    }
}

void SpawnManager::OpenSpawnActive(int32_t index)
{
    for (const Spawner& spawner : allTidewellScript) {
        if (spawner->spawnIndex == index)
            spawner->isActive = true;
    }
}

void SpawnManager::KillAllEnemy()
{
    for (const Spawner& spawner : std::vector(allTidewellScript)) {
        if (spawner)
            spawner->KillEnemy();
    }
}

int32_t SpawnManager::GetSpawnStatus(int32_t index) const
{
    const Spawner spawner = GetTidewellScript(index);
    return !spawner ? -1 : !spawner->isActive ? 0 : spawner->isEndSpawn ? 2 : 1;
}

SpawnManager::Spawner SpawnManager::GetLastSpawn() const
{
    const auto found = std::ranges::find_if(allTidewellScript, [](const Spawner& each) { return each && each->isTheLastWave; });
    return found == allTidewellScript.end() ? nullptr : *found;
}

bool SpawnManager::IsSpawnEnd() const
{
    return std::ranges::none_of(allTidewellScript, [](const Spawner& each) { return each && each->isTheLastWave && !each->isEndSpawn; });
}

bool SpawnManager::HashLastWaveAndActive(const GameObject* fighter) const
{
    const Ref<Tidewell::TidewellEnemyTracker> tracker = fighter ? fighter->Find<Tidewell::TidewellEnemyTracker>() : nullptr;
    return std::ranges::any_of(allTidewellScript, [&](const Spawner& each) {
        return each && each->isTheLastWave && each->isActive && each->isOpen && (!fighter || (tracker && tracker->spawner == each));
    });
}

bool SpawnManager::HasPlayableDirector() const
{
    if (allTidewellScript.empty() || !allTidewellScript.front())
        return false;
    Ref<GameObject> root = allTidewellScript.front()->object;
    while (const Ref<GameObject> around = root->transform->Parent())
        root = around;
    return !root->FindAll<PlayableDirectorController>(Look::Everywhere).empty();
}

OrderedMap<int32_t, int32_t> SpawnManager::TotalEnemyTypeDic() const
{
    OrderedMap<int32_t, int32_t> total;
    for (const Spawner& spawner : allTidewellScript) {
        for (const auto& [type, amount] : spawner->GetEnemyTypeData())
            total[type] += amount;
    }
    return total;
}

int32_t SpawnManager::GetTotalEnemyNum() const
{
    int32_t total = 0;
    for (const auto& [type, amount] : TotalEnemyTypeDic())
        total += amount;
    return total;
}

std::string SpawnManager::GetJsonStrSpawn() const
{
    json::object all;
    for (const Spawner& spawner : allTidewellScript) {
        all[std::to_string(spawner->spawnIndex)] = spawner->GetJsonEnemyData();
        all["s" + std::to_string(spawner->spawnIndex)] = spawner->GetJsonSpawnData();
    }
    return all.empty() ? "" : json::serialize(all);
}

std::string SpawnManager::GetJsonStrLastSpawn() const
{
    json::object all;
    for (const Spawner& spawner : allTidewellScript)
        all[std::to_string(spawner->spawnIndex)] = spawner->GetJsonLastEnemyData();
    return all.empty() ? "" : json::serialize(all);
}

void SpawnManager::AddTrap(BaseTrap& trap)
{
    std::erase(allTraps, nullptr);
    allTraps.push_back(trap);
}

void SpawnManager::AddTrapController(TrapController& traps) { allTrapController.push_back(traps); }

void SpawnManager::RemoveTrapController(const TrapController& traps)
{
    std::erase_if(allTrapController, [&traps](const Ref<TrapController>& each) { return !each || each.Get() == &traps; });
}

void SpawnManager::CloseAllTrap()
{
    for (const Ref<TrapController>& traps : std::vector(allTrapController)) {
        if (traps)
            traps->Close();
    }
    for (const Ref<BaseTrap>& trap : std::vector(allTraps)) {
        if (trap)
            trap->Close();
    }
}

}
