#include "battle/actors/tagmanager.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/bossbloodinfo.h"
#include "battle/hud/hitnumber.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/selecttargetinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "core/pools.h"

/// What hangs in the world: life bars and the numbers of blows.
namespace M::Battle {

using BaseClass::StageObjectTag;

namespace {

template <class T>
Ref<T> Spawn(const std::string& templet, const Ref<Widget>& parent)
{
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL);
    const Ref<GameObject> made = pool->Spawn(templet);
    made->transform->Parent(parent->object, Placement::KeepLocal);
    return made->Find<T>();
}

/// Returns the record of the player who owns a hero. Null outside of rooms, and for fighters that belong to no player.
Ptr<NetPlayerInfo> PlayerOf(const Character& owner)
{
    return NetInGameManager::IsValid() ? NetInGameManager::I()->GetNetPlayerInfo(owner.netOwnerID()) : nullptr;
}

/// Returns whether a hero has come before the record of its player, as on slow connections. Its bar is asked for again in the next frame.
bool IsPlayerUnknown(const Character& owner)
{
    return NetInGameManager::IsValid() && owner.netOwnerID() > 0 && owner.fightRoleVo() && !PlayerOf(owner);
}

/// Returns whether a fighter's bar shows its name. In a room all do, except for the ordinary enemies around a boss.
bool IsNamed(const Character& owner)
{
    return NetInGameManager::IsValid()
        && (!NetInGameManager::Kind().IsTogether() || owner.Tag() == StageObjectTag::Friend || !owner.characterInfo->militaryRank.empty());
}

/// The template of the bar over its head.
const char* BarOf(const Character& owner)
{
    const bool isFriend = owner.Tag() == StageObjectTag::Friend;
    const std::string& rank = owner.characterInfo->militaryRank;
    if (PlayerOf(owner) || IsNamed(owner))
        return isFriend ? "FriendOfficerBlood" : "OfficerBlood";
    if (rank.empty())
        return isFriend ? "FriendBlood" : "NormalBlood";
    return !isFriend ? "OfficerBlood" : rank == "副将" ? "LieutenantBlood" : "FriendOfficerBlood";
}

/// Returns whether this is a hero in a duel of two players from which the fallen don't come back. Both sides have panels there, which would
/// cover the bars over their heads.
bool IsDuel(const Character& fighter)
{
    return NetInGameManager::IsValid() && NetInGameManager::I()->netPlayerInfo.size() == 2 && !NetInGameManager::Kind().hasReturns
        && PlayerOf(fighter);
}

}

LifePlace PlaceOfLife(const Character& fighter)
{
    if (fighter.object->tag == ConstUtility::TagBoss)
        return LifePlace::LargeBar;
    return fighter.Tag() == StageObjectTag::Player || IsDuel(fighter) ? LifePlace::Panel : LifePlace::OverHead;
}

void InGameUIManager::OnBloodCreate(const Message& message)
{
    const auto* wish = message.data.Value<com::Oxbrel::Messages::CreateBloodMessage>();
    if (!wish || !wish->owner || !wish->owner->object->ActiveInScene() || !wish->owner->characterInfo || IsPlayerUnknown(*wish->owner))
        return;
    const LifePlace place = PlaceOfLife(*wish->owner);
    if (place == LifePlace::Panel)
        return;
    const bool isBoss = place == LifePlace::LargeBar;
    const Ref<Common::BaseBloodInfo> bar
        = Spawn<Common::BaseBloodInfo>(isBoss ? "BossBlood" : BarOf(*wish->owner), isBoss ? bossParent : bloodParent);
    if (auto* small = dynamic_cast<Controller::BloodInfoController*>(bar.Get())) {
        const Ptr<NetPlayerInfo> player = PlayerOf(*wish->owner);
        small->alwaysShow = player || IsNamed(*wish->owner);
        small->overrideOwnerName = player ? player->playerName : "";
    }
    bar->SetFollowTransform(wish->owner, isBoss ? bossParent : bloodParent, wish->followTransform);
    if (isBoss) {
        bar->name = Spawn<Common::BaseBloodInfo>("FighterName", bloodParent);
        bar->name->SetFollowTransform(wish->owner, bloodParent, wish->followTransform);
    }
    wish->owner->bloodInfo = bar;
}

void InGameUIManager::OnHitNumber(const Message& message)
{
    const auto* blow = message.data.Value<com::Oxbrel::Messages::HitNumberMessage>();
    if (!blow)
        return;
    const StageObjectTag side = blow->hurtObj ? blow->hurtObj->Tag() : StageObjectTag::Player;
    const bool isEnemy = side == StageObjectTag::Opponent || side == StageObjectTag::OpponentObstacles;
    ShowHitNumber(blow->miss, blow->crit, blow->hurt, blow->position, !isEnemy ? "hitred" : blow->isMagic ? "hitblue" : "white");
}

/// Shows the damage of a hit. `color` applies only to hits that are neither critical nor missed.
void InGameUIManager::ShowHitNumber(bool isMiss, bool isCrit, int32_t hurt, const glm::vec3& at, const char* color)
{
    const char* templet = isMiss ? "HitNumberMiss" : isCrit ? "HitNumberCrit" : "HitNumberNormal";
    const auto number = Spawn<Controller::HitNumberController>(templet, bloodParent);
    number->SetHitInfoPosition3D(isMiss ? 0 : float(hurt), bloodParent, at);
    if (!isMiss && !isCrit)
        number->SetColor(color);
}

/// The panel of a target shows whom the steered hero has struck last.
void InGameUIManager::OnCharacterHit(const Message& message)
{
    const auto* blow = message.data.Value<com::Oxbrel::Messages::CharacterOnHitEveneMessage>();
    const Ref<Player> player = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (blow && player && blow->hit == Ref<BattleStageObject>(player) && blow->hurt && !blow->hurt->IsDied())
        selectTargetInfoController->targetStateObject(blow->hurt);
}

}
