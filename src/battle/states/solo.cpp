#include "battle/fighter/character.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/battlestates.h"
#include "battle/states/preload.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/ui/templates.h"

namespace M::Battle {

namespace {

/// Gives an opponent without AI settings those of its kind of hero, or default ones.
void GiveWill(FightRoleVo& role)
{
    if (role.aiData)
        return;
    const Ptr<Base_pet> hero = role.userPet ? role.userPet->BasePet() : nullptr;
    role.aiData = hero ? Rows<Base_ai>().Find(hero->ai) : nullptr;
    if (role.aiData)
        return;
    const auto plain = New<Base_ai>();
    plain->name = "2000"; // the usual behaviour tree
    role.aiData = plain;
}

}

/// Loads all heroes and enemies before the battle begins.
Routine State_InGame_InitializeSolo::LoadAsset()
{
    InGameManager& manager = *Owner();
    Packs packs = StagePacks();
    for (const char* pack : { "battle/ui/end", ConstUtility::BUNDLEBUFF })
        packs.emplace_back(pack);
    for (const Ptr<FightRoleVo>& role : GameInfo::listRole)
        AddRolePath(packs, *role);
    for (const Ptr<FightRoleVo>& role : GameInfo::listEnemy)
        GiveWill(*role);
    AddEnemyPacks(packs);
    co_await Load(packs, 10, 20); // percentages of the progress bar
    co_await LoadScene();
    MakeView();
    MakeChapter();
    co_await NextFrame(); // the interface and the chapter start their components
    manager.InitBattle();
    co_await CreateHeroes(0, GameInfo::listRole.size());
    if (!HasHero())
        co_return;
    CreateEnemies();
    co_await PreLoadFighters();
    Progress(100);
    co_await AwaitLook();
    manager.OnStartBattle();
    co_await Until([&manager] { return manager.isReadyStart; });
    CloseScreen();
    if (manager.isReadyStartShowUI)
        MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, true);
}

void State_InGame_InitializeSolo::AddEnemyPacks(Packs& packs)
{
    for (const Ptr<FightRoleVo>& role : GameInfo::listEnemy)
        AddRolePath(packs, *role);
}

void State_InGame_InitializeSolo::CreateEnemies()
{
    for (const Ptr<FightRoleVo>& role : GameInfo::listEnemy)
        Owner()->InitOpponent(role->name, role, role->aiData->name);
}

void State_InGame_InitializeSoloBoss::AddEnemyPacks(Packs& packs)
{
    for (const Ptr<FightRoleVo>& role : GameInfo::listEnemy)
        Add(packs, "battle/enemys/", role->name);
}

/// Creates the boss. The duel has only this opponent.
void State_InGame_InitializeSoloBoss::CreateEnemies()
{
    const Ptr<FightRoleVo> boss = GameInfo::listEnemy.empty() ? nullptr : GameInfo::listEnemy.front();
    if (!boss || !templates.Has(boss->name)) {
        spdlog::error("nobody stands against the player: '{}'", boss ? boss->name : "");
        return;
    }
    const Ref<GameObject> made = EnemyPool()->Spawn(boss->name);
    if (const Ref<Character> fighter = made->Find<Character>())
        Owner()->InitEnemy(*fighter, boss, boss->aiData->name, /*isInvincible=*/false);
}

}
