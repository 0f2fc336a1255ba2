#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/roleinfo.h"
#include "battle/hud/selecttargetinfo.h"
#include "battle/net/utility.h"
#include "core/timemanager.h"
#include "data/unlocks/openfunc.h"

/// The part of InGameUIManager with the panels of heroes, and the buttons that change the player's hero.
namespace M::Battle {

/// Updates the buttons and the target's panel when the player has changed to another hero.
void InGameUIManager::OnPlayerChanged(const Message& message)
{
    const auto* hero = message.data.Value<Ref<Character>>();
    if (!hero || !*hero || !InGameManager::IsValid())
        return;
    SetAttackInfo(**hero);
    selectTargetInfoController->SetFollowTransform(*hero, centerCanvas, nullptr);
}

void InGameUIManager::ShowAsMain(int32_t heroIndex)
{
    const int32_t before = std::exchange(roleInfoBig->roleIndex, heroIndex);
    for (const Ref<RoleInfo>& panel : roleInfos) {
        if (panel->roleIndex == heroIndex)
            panel->roleIndex = before;
    }
}

/// Returns the small panel of this hero, a free panel, or null.
Ref<RoleInfo> InGameUIManager::PanelOf(int32_t heroIndex) const
{
    for (const int32_t wanted : { heroIndex, -1 }) {
        const auto found = std::ranges::find_if(roleInfos, [wanted](const Ref<RoleInfo>& each) { return each->roleIndex == wanted; });
        if (found != roleInfos.end())
            return *found;
    }
    return nullptr;
}

/// Updates the panels of all heroes. The large one shows the hero whom the player controls. `cover` is the share of the small ones that
/// stays covered until the player may change heroes again.
void InGameUIManager::ShowHeroes(const InGameManager& battle, float cover)
{
    // If the main hero has summoned another one, its panel shows that one.
    const bool isCalled = battle.mainPlayer && battle.FighterFor(battle.mainPlayer) != battle.mainPlayer;
    const int32_t steered = battle.GetPlayerIndex(isCalled ? Ref<Character>(battle.mainPlayer) : nullptr);
    if (steered < 0)
        return;
    if (steered != roleInfoBig->roleIndex)
        ShowAsMain(steered);
    for (int32_t i = 0; i < int32_t(battle.players.size()); ++i) {
        const Ref<Player>& hero = battle.players[size_t(i)];
        if (!hero || !hero->characterInfo)
            continue;
        const bool isSteered = i == steered;
        const Ref<RoleInfo> panel = isSteered ? roleInfoBig : PanelOf(i);
        if (!panel)
            continue;
        constexpr int32_t called = 100; // added to the index if the panel shows the summoned hero
        const Player& shown = isSteered ? *battle.player : *hero;
        const int32_t look = isSteered && isCalled ? called + i : i;
        panel->roleIndex = i;
        panel->Show(true);
        if (std::exchange(panel->preRoleIndex, look) != look)
            panel->ShowFighter(shown);
        panel->ShowValues(shown);
        panel->ShowDead(shown.IsDied(), marksFallen || isSteered);
        panel->ShowCover(hero->IsDied() || isSteered ? 0 : cover);
    }
    for (const Ref<RoleInfo>& panel : roleInfos) {
        if (panel->IsFree())
            panel->Show(false);
    }
}

/// Returns whether the fight is running and undecided, so that the player can change to another hero or call one.
bool InGameUIManager::MayChangeHero() const
{
    return InGameManager::IsValid() && !InGameManager::IsDecided() && Ostrel::gameRunning && !M::Common::TimeManager::GamePause();
}

void InGameUIManager::ChangePlayer(int32_t index)
{
    const auto panel
        = std::ranges::find_if(roleInfos, [index](const Ref<RoleInfo>& each) { return each->selfIndex == index && !each->IsFree(); });
    if (MayChangeHero() && !M_Utility::isNetGame && panel != roleInfos.end())
        InGameManager::I()->SubstitutionPlayer((*panel)->roleIndex);
}

void InGameUIManager::CallLieutenant()
{
    if (MayChangeHero())
        InGameManager::I()->CallLieutenant();
}

void InGameUIManager::ChangeSummon()
{
    if (!MayChangeHero())
        return;
    InGameManager& battle = *InGameManager::I();
    if (battle.player == battle.mainPlayer)
        battle.SummonPlayer(/*playSubstitution=*/true);
    else
        battle.SummonMainPlayer(/*playSubstitution=*/false);
}

/// Shows the button for changing to the summoned hero or back, and the rage that this needs.
void InGameUIManager::SetRoleSummon(const InGameManager& battle)
{
    if (!summonRoot)
        return;
    const Ref<Character> main = battle.mainPlayer, pet = battle.GetPlayerPet(main), steered = battle.player;
    const bool isMain = steered == main;
    summonRoot->Shown(pet && steered && (isMain || steered == pet));
    if (!summonRoot->Shown())
        return;
    summonIcon->src = Portrait(isMain ? *pet : *main);
    rageBar->value = steered->RagePoint() > 0 ? steered->CurrentRagePoint() / float(steered->RagePoint()) : 0;
    rageEffectReady->Shown(!isMain || steered->HasRageFull());
}

/// Updates the lieutenant's panel. It shows a grey portrait after the lieutenant's death, and a plus sign or a lock if the player has none.
void InGameUIManager::ShowLieutenant(const InGameManager& battle)
{
    constexpr int32_t feature = 901; // the lieutenant's id in OpenFunc
    const Ref<Player>& friendly = battle.lieutenantPlayer;
    // the lieutenant has died and was removed from the field, but its portrait stays visible
    if (!friendly && battle.isCallLieutenantPlayer)
        return roleLieutenantInfo->ShowDead(true);
    if (!friendly || !friendly->characterInfo)
        return roleLieutenantInfo->ShowEmpty(OpenFunc::IsOpen(feature) ? "ui/plus" : "ui/lock");
    if (std::exchange(roleLieutenantInfo->preRoleIndex, 0) != 0) // this lieutenant is new
        roleLieutenantInfo->ShowFighter(*friendly);
    roleLieutenantInfo->ShowValues(*friendly);
    roleLieutenantInfo->ShowDead(friendly->IsDied());
    roleLieutenantInfo->ShowCover(0);
}

}
