/*
 * Decides which fighter the player controls, and passes control from one to another: between the
 * heroes of the team, or between the main hero and the one it summons. The callers set player and
 * lastPlayer and then start the routine SubstitutionPlayer, which places the new hero, connects it
 * through SetPlayerController and hides the old one. While isInSubstitution is set, further
 * changes are refused. A summoner and its summoned hero share one life, so their values are copied
 * at each handover, whereas the heroes of the team keep their own. The lieutenant replaces nobody
 * but joins beside the player's hero.
 */
#include "battle/ai/fightermind.h"
#include "battle/fighter/charactercontroller.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/input/ingamecharactercontrolmanager.h"
#include "battle/input/inputcontroller.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "data/fights/fightrolevo.h"
#include "data/options/gamesetting.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "platform/bodies/space.h"
#include "platform/story/story.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"
#include "presentation/effects/transparenteffect.h"
#include "ui/common/notices/tipport.h"

/// The part of InGameManager that changes the player's hero and brings in allies.
namespace M::Battle {

// Without a hero, looks for the one whom the player controls. Returns -1 if the hero isn't in the
// team's list. An empty reference matches nothing, not even an empty place in that list.
int32_t InGameManager::GetPlayerIndex(const Ref<Character>& hero) const
{
    const Ref<Character> wanted = hero ? hero : Ref<Character>(player);
    const auto found
        = std::ranges::find_if(players, [&wanted](const Ref<Player>& each) { return wanted && Ref<Character>(each) == wanted; });
    return found == players.end() ? -1 : int32_t(found - players.begin());
}

void InGameManager::SetPlayerController(const Ref<Player>& hero)
{
    if (!hero)
        return;
    // A summoned hero without a partner of its own doesn't displace mainPlayer, so
    // SummonMainPlayer can still find the way back.
    if (!mainPlayer || GetPlayerPet(hero)) // a hero who can summon an ally becomes the main hero
        mainPlayer = hero;
    hero->object->Active(true);
    const Action<CharacterInfo&, Ptr<MoveInfo>> moved(*this, &InGameManager::OnHeroMove);
    // Removed before it is added, because a hero may come under control several times. Otherwise
    // each of its moves would be handled more than once.
    hero->ControlsScript()->OnMoveEnter.Remove(moved);
    hero->ControlsScript()->OnMoveEnter.Add(moved);
    player = hero;
    if (!isInSubstitution) // during a change of heroes, the player already controls this one
        hero->ResetInput();
    hero->attactAutoRotateToTarger(Settings::GameSetting::AttackAutoRotateToTarget());
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->SetCameraTarget(Ref<Character>(hero));
    UpdatePlayerDialogue(*hero);
    MessageBus::SendMessage(ConstUtility::MESSAGEPLAYERCHANGED, Ref<Character>(hero), hero);
}

void InGameManager::UpdatePlayerDialogue(const Player& hero)
{
    const Ref<story::Story> story = world.Find<story::Story>();
    const Ptr<FightRoleVo> data = hero.fightRoleVo();
    if (!story || !hero.characterInfo)
        return;
    text::Fact name; // stays a text, also if the player is called "0042" or "Infinity"
    name.text = data ? data->nameInfo : hero.characterInfo->characterName;
    story->facts->Set("hero", std::move(name));
    // Without fight data the picture is set to an empty text, so that the last hero's face doesn't
    // remain.
    story->facts->Set("heroFace", text::Fact(data ? "icon/head/" + data->urlPic : std::string()));
}

/// Called when a hero whom the player has controlled begins a move.
void InGameManager::OnHeroMove(CharacterInfo& hero, Ptr<MoveInfo> move)
{
    hero.CollectSkillData(move.get());
    LockCameraTargetOnAttack(hero, move);
    SetNearTransparent(hero, move);
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->RollRotate(hero, move);
}

void InGameManager::LockCameraTargetOnAttack(CharacterInfo&, Ptr<MoveInfo> move)
{
    const Ref<BaseClass::StageObject> target = player ? player->GetCurrentLockTarget() : nullptr;
    if (!InGameCameraManager::IsValid() || !target || !move || !move->isSkill())
        return;
    constexpr float margin = 0.05f; // share of the screen's width
    const Ref<Cameras::OrbitRig> rig = InGameCameraManager::I()->orbitRig();
    // The camera locks on only for a skill whose target lies outside the view to the left or
    // right. Nothing here releases the lock again.
    if (rig->IsOutOfScreenX(target->transform->WorldPosition(), margin))
        rig->UseAttackLock = rig->attackLock = true;
}

void InGameManager::OnRollMoveEnter(CharacterInfo& fighter, Ptr<MoveInfo> move)
{
    const Ref<Character> hero = fighter.character;
    // In a network battle, every hero with an owner number above 0 belongs to a player, and
    // isLocalControl() below then narrows this to the heroes controlled here. Otherwise only the
    // present hero counts.
    const bool isPlayers = hero && (M_Utility::isNetGame ? hero->netOwnerID() > 0 : hero == Ref<Character>(player));
    const GlobalInfo& config = *Ostrel::config;
    // A rollInvincableTime of 0 switches this protection off.
    if (isPlayers && hero->isLocalControl() && move && move->isDodge() && config.rollInvincableTime > 0)
        hero->ControlsScript()->SetInvincable(config.rollInvincableTime, config.showRollInvincableEffect, /*flashTimes=*/3);
}

void InGameManager::SetNearTransparent(CharacterInfo&, Ptr<MoveInfo> move)
{
    // The flag is shared by all these effects and set anew at each move, so the next move that
    // isn't a skill clears it.
    Effect::CharacterTransparentEffect::useNearDistance = move && move->isSkill();
}

/// Whether no change of heroes is running, and the pause after the last one is over.
bool InGameManager::MayChangeHero() const
{
    const GlobalInfo& config = *Ostrel::config;
    // The time is taken when a change starts, not when it ends. With a substitutionCD of 3, a
    // change that started at 10 allows the next one from 13 on, provided that its entrance is
    // over.
    return !isInSubstitution && float(world.clock.StepNow() - config.lastSubstitutionTime) >= config.substitutionCD;
}

// The main hero and the hero whom it summons in its place

Ref<Character> InGameManager::GetPlayerPet(const Ref<Character>& hero) const
{
    // Without a hero, this returns the partner of the main hero, who need not be the one under
    // control.
    const Ref<Character> wanted = hero ? hero : Ref<Character>(mainPlayer);
    const auto found = std::ranges::find_if(playerPetDic, [&wanted](const auto& pair) { return pair.first && pair.first == wanted; });
    return found == playerPetDic.end() ? nullptr : found->second;
}

Ref<Player> InGameManager::FighterFor(const Ref<Player>& hero) const
{
    // If A has summoned B, this returns B for A as long as the player controls B, and A otherwise.
    return player && hero && GetPlayerPet(hero) == Ref<Character>(player) ? player : hero;
}

bool InGameManager::IsOwnHero(const Ref<Player>& fighter) const
{
    // Summoned heroes are looked up in playerPetDic, as they need not be in the team's list.
    const auto isCalled = [&fighter](const auto& pair) { return pair.second == Ref<Character>(fighter); };
    return fighter && (std::ranges::find(players, fighter) != players.end() || std::ranges::any_of(playerPetDic, isCalled));
}

void InGameManager::TakeBackValues(const Ref<Player>& called)
{
    // Does nothing for a hero whom nobody has summoned, so SubstitutionPlayer can call it for any
    // hero.
    const auto pair = std::ranges::find_if(playerPetDic, [&called](const auto& each) { return each.second == Ref<Character>(called); });
    if (!called || pair == playerPetDic.end() || !pair->first)
        return;
    pair->first->CopyProperty(*called);
    pair->first->IsDied(called->IsDied());
}

void InGameManager::TakeOver(const Ref<Player>& hero, bool playSubstitution, const std::string& effect)
{
    // Must happen while player is still the old hero, whose values the new one takes over.
    // lastPlayer is set before the routine starts, because the routine reads it.
    hero->CopyProperty(*player);
    lastPlayer = player;
    player = hero;
    Start(SubstitutionPlayer(hero, lastPlayer->transform->WorldPosition(), lastPlayer->transform->rotation, playSubstitution));
    // The effect appears where the old hero stood, but is attached to the new one and moves along
    // with it.
    if (!effect.empty() && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(effect,
            { .at = lastPlayer->transform->WorldPosition(), .rotation = lastPlayer->transform->rotation, .parent = hero->transform });
}

void InGameManager::SummonPlayer(bool playSubstitution)
{
    if (MayChangeHero())
        SummonPlayerImmediate(playSubstitution);
}

// Skips the pause between changes, but still refuses while a change is running. Only the main hero
// can summon, both heroes must be alive, and the summoner needs at least 1 rage point.
void InGameManager::SummonPlayerImmediate(bool playSubstitution)
{
    const Ref<Player> called = dynamic_cast<Player*>(GetPlayerPet(player).Get());
    if (isInSubstitution || !mainPlayer || player != mainPlayer || !called || called->IsDied() || player->IsDied()
        || player->CurrentRagePoint() < 1)
        return;
    TakeOver(called, playSubstitution, petPlayerEffect);
    hasSummonPlayer = true;
}

void InGameManager::SummonMainPlayer(bool playSubstitution)
{
    if (MayChangeHero())
        SummonMainPlayerImmediate(playSubstitution);
}

void InGameManager::SummonMainPlayerImmediate(bool playSubstitution)
{
    // The way back is open only from the main hero's own partner. The rage that counts is the main
    // hero's, not that of the hero under control.
    const bool isCalled = mainPlayer && player && player != mainPlayer && GetPlayerPet(mainPlayer) == Ref<Character>(player);
    if (!isInSubstitution && isCalled && !player->IsDied() && !mainPlayer->IsDied() && mainPlayer->CurrentRagePoint() >= 1)
        TakeOver(mainPlayer, playSubstitution, mainPlayerEffect);
}

bool InGameManager::SubstitutionPlayer(int32_t index)
{
    // Refuses an index outside the team, the present hero, an empty place and a dead hero. The
    // caller learns from the result whether the change began.
    if (!MayChangeHero() || index < 0 || index >= int32_t(players.size()) || index == GetPlayerIndex({}) || !players[size_t(index)]
        || players[size_t(index)]->IsDied())
        return false;
    TakeBackValues(player); // also copies whether it is dead, as both heroes share one life
    lastPlayer = player;
    // Unlike in TakeOver, nothing is copied to the new hero, who goes on with its own values.
    player = players[size_t(index)];
    Start(SubstitutionPlayer(player, lastPlayer->transform->WorldPosition(), lastPlayer->transform->rotation, /*playSubstitution=*/true));
    return true;
}

void InGameManager::AimAtInstead(const Player& before, const Player& now) const
{
    // Fighters who aimed at the old hero would otherwise keep a target that has been hidden. If
    // either hero has no mark, nothing changes.
    const Ref<BaseClass::TagMark> left = before.m_targetController->CurrentTag(), came = now.m_targetController->CurrentTag();
    for (const Ref<Character>& fighter : allList) {
        if (!fighter || !left || !came || fighter.Get() == &now)
            continue;
        fighter->m_targetController->AimInstead(left, came);
        // The computer's fighters keep a target of their own in their mind, so it is replaced
        // separately.
        if (FighterMind* mind = fighter->AiContrl())
            mind->AimInstead(before.object, now.object);
    }
}

/// Puts the new hero in the place of the old one, and waits until its entrance is over.
Routine InGameManager::SubstitutionPlayer(Ref<Player> hero, glm::vec3 place, glm::quat rotation, bool playSubstitution)
{
    isInSubstitution = true;
    // The pause that MayChangeHero checks starts here.
    Ostrel::config->lastSubstitutionTime = world.clock.StepNow();
    hero->ControlsScript()->SetInvincable(1, /*showEffect=*/false, /*flashTimes=*/0);
    // Must come before TakePresses, as it would otherwise wipe out the presses taken over from the
    // old hero. For the same reason, SetPlayerController doesn't reset the input during a change.
    hero->ResetInput();
    hero->object->Active(true);
    hero->ControlsScript()->introPlayed = true;
    if (lastPlayer)
        hero->ControlsScript()->TakePresses(*lastPlayer->ControlsScript());
    hero->PhysicsScript()->actorController->SetPosition(place);
    hero->PhysicsScript()->actorController->SetRotation(vectors::Upright(rotation * vectors::forward));
    co_await NextFrame(); // the death of the last hero may have caused this, and its routine ends by then
    if (playSubstitution)
        hero->SetMoveToSubstitution();
    // isInSubstitution is still true here, so the buttons that the player holds keep working.
    SetPlayerController(hero);
    if (lastPlayer) {
        lastPlayer->ResetInput();
        lastPlayer->ControlsScript()->KillStoredRunMove();
        lastPlayer->ControlsScript()->KillCurrentRunMove();
        if (lastPlayer->ControlsScript()->diedDestoryRoutine.Running()) // its death animation is cut short, so notify its buffs now
            lastPlayer->buff->AfterDiedUpdate(*lastPlayer);
        // The old hero is hidden only now, when the camera and the controls have already passed to
        // the new one.
        lastPlayer->object->Active(false);
        AimAtInstead(*lastPlayer, *hero);
    }
    hero->ResetAI();
    // Comes after ResetAI, so that this decision is the one that lasts.
    if (InGameCharacterControlManager::IsValid() && !InGameCharacterControlManager::I()->IsMoveEnd())
        hero->OpenAutoAI(false); // the player is already moving the hero
    // Stays null if no entrance was asked for. Then the hero says nothing and the routine ends
    // without waiting.
    const Ptr<MoveInfo> entrance = playSubstitution ? hero->currentMove() : nullptr;
    // For the dataId "1001", the line is taken from "1001_Base_Dialogue".
    if (const Ref<story::Story> story = entrance ? world.Find<story::Story>() : nullptr)
        story->Bark(hero->characterInfo->dataId + "_Base_Dialogue", hero->object, story::Story::Order::Random); // the hero says a few words
    // The check for the hero comes first, so the wait also ends if the hero is destroyed during
    // its entrance.
    if (entrance)
        // the player may interrupt the entrance by an attack
        co_await Until([hero, entrance] { return !hero || hero->currentMove() != entrance; });
    // Must be reached after each change, as otherwise MayChangeHero would refuse all later ones.
    isInSubstitution = false;
}

bool InGameManager::CallLieutenant()
{
    constexpr int32_t feature = 901; // the lieutenant's id in OpenFunc
    // Filled in by IsOpen, for the text of the tip.
    int32_t level = 0;
    if (!OpenFunc::IsOpen(feature, &level)) {
        TipPort::ViewSys(Language::DebugGet(22020, { level })); // "Your companion fights with you from level {0}."
        return false;
    }
    // The lieutenant can be called only once, and a repeated call shows no tip.
    if (isCallLieutenantPlayer)
        return false;
    if (!lieutenantPlayer) {
        TipPort::ViewSys(Language::DebugGet(22021)); // "You have no companion yet."
        return false;
    }
    if (!player || !player->object->Active())
        return false;
    glm::vec3 place;
    glm::quat rotation;
    // The place depends on where the hero stands at this moment, so it is worked out at each call.
    SetSummonPos(*player, *lieutenantPlayer, place, rotation);
    lieutenantPlayer->object->Active(true);
    lieutenantPlayer->PhysicsScript()->actorController->SetPosition(place);
    lieutenantPlayer->PhysicsScript()->actorController->SetRotation(rotation);
    lieutenantPlayer->ControlsScript()->SetInvincable(1, /*showEffect=*/false, /*flashTimes=*/0);
    lieutenantPlayer->ResetAI();
    return isCallLieutenantPlayer = true;
}

// Finds a free place for the summoned fighter around its master, so that the two bodies just
// touch. If walls block all directions, it is the master's own position.
void InGameManager::SetSummonPos(
    const BattleStageObject& master, const BattleStageObject& summon, glm::vec3& place, glm::quat& rotation) const
{
    // With radii of 0.5 and 0.4, the centres end up 0.9 apart.
    const float radius = summon.BodyRadius(), apart = master.BodyRadius() + radius;
    const glm::vec3 from = master.transform->WorldPosition();
    place = from;
    rotation = vectors::Upright(master.transform->rotation * vectors::forward);
    bodies::Space& space = world.Get<bodies::Space>();
    bodies::Asked solid;
    // Only ground and walls are tested, so other fighters don't make a place unusable.
    solid.layers.bits = LayerMask::GetMask({ ConstUtility::LayerGround, ConstUtility::LayerWall });
    // A capsule with the size of the summoned fighter.
    const Ref<CharacterController> controller = summon.object->Find<CharacterController>();
    const Ref<bodies::Collider> own = controller ? controller->Body() : nullptr;
    const glm::vec3 scale = glm::abs(summon.transform->scale);
    const float size = std::max({ scale.x, scale.y, scale.z });
    // A collider of height 2 and width 1 gives a part of length 1 at scale 1. With a radius of
    // 0.5, the capsule is then 2 high. Without a collider the length is 0, which leaves a sphere.
    const float between = own ? std::max(0.f, own->shape.size.y - own->shape.size.x) * size : 0; // length of the capsule's cylindrical part
    const bodies::Shape body = bodies::Shape::Capsule(radius, between + 2 * radius);
    const glm::vec3 middle = from + (own ? own->centre * size : glm::vec3(0, 1, 0));
    for (int i = 0; i < 12; ++i) { // tries 12 directions around the master, starting at its side
        // Turns by 30 degrees each time, from 0 to -330, which covers the full circle.
        const glm::vec3 way = vectors::Turned(-30 * float(i)) * (rotation * glm::vec3(-1, 0, 0));
        // The sweep starts 0.1 behind the master's centre and ends 0.01 beyond the place: for 0.9
        // apart it runs from -0.1 to 0.91. The first direction without an obstacle is taken.
        if (!space.Cast(body, middle - way * 0.1f, way * (apart + 0.11f), solid)) {
            place = from + way * apart;
            break;
        }
    }
    // Looks for the ground from above the place to the same distance below it, so slopes and low
    // steps are followed. The fighter is set 0.01 above the ground; if none is found, it keeps the
    // master's height.
    if (const auto ground = space.Cast(bodies::Shape::Point(), place + glm::vec3(0, apart, 0), { 0, -2 * apart, 0 }, solid))
        place.y = ground->point.y + 0.01f;
}

}
