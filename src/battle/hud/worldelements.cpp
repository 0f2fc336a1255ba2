#include "battle/actors/tagmanager.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/bossbloodinfo.h"
#include "battle/hud/hitnumber.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/selecttargetinfo.h"
#include "core/above/room.h"
#include "core/pools.h"

/// The part of InGameUIManager that creates life bars and damage numbers in the 3D world.
namespace M::Battle {

using BaseClass::StageObjectTag;

namespace {

/// Takes an object of this template from the pool of the battle, and returns its component of class T.
template <class T>
Ref<T> Spawn(const std::string& templet, const Ref<Widget>& parent)
{
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL);
    const Ref<GameObject> made = pool->Spawn(templet);
    made->transform->Parent(parent->object, Placement::KeepLocal);
    return made->Find<T>();
}

/// Returns the name of the player who owns this hero. Null outside of rooms, and for fighters that don't belong to a player.
const std::string* PlayerOf(const Character& owner) { return above::room->NameOf(owner.netOwnerID()); }

/// Returns whether the data of the hero's player hasn't arrived yet, as may happen on slow connections. The fighter then requests its life
/// bar again in the next frame.
bool IsPlayerUnknown(const Character& owner)
{
    return above::room->IsFighting() && owner.netOwnerID() > 0 && owner.fightRoleVo() && !PlayerOf(owner);
}

/// Returns whether a fighter's life bar shows its name. In rooms all do, except those of ordinary enemies in a battle against a boss.
bool IsNamed(const Character& owner)
{
    return above::room->IsFighting()
        && (!above::room->IsTogether() || owner.Tag() == StageObjectTag::Friend || !owner.characterInfo->militaryRank.empty());
}

/// Returns the template of the life bar over the fighter's head.
const char* BarOf(const Character& owner)
{
    const bool isFriend = owner.Tag() == StageObjectTag::Friend;
    const std::string& rank = owner.characterInfo->militaryRank;
    if (PlayerOf(owner) || IsNamed(owner))
        return isFriend ? "FriendOfficerBlood" : "OfficerBlood";
    if (rank.empty())
        return isFriend ? "FriendBlood" : "NormalBlood";
    // The rank "副将" is that of the player's lieutenant.
    return !isFriend ? "OfficerBlood" : rank == "副将" ? "LieutenantBlood" : "FriendOfficerBlood";
}

/// Returns whether this is a hero in a duel of two players without revivals. Both players have panels there, which would overlap with bars
/// over the heads.
bool IsDuel(const Character& fighter) { return above::room->IsDuel() && PlayerOf(fighter); }

}

/// Returns where the fighter's life is shown.
LifePlace PlaceOfLife(const Character& fighter)
{
    if (fighter.object->tag == ConstUtility::TagBoss)
        return LifePlace::LargeBar;
    return fighter.Tag() == StageObjectTag::Player || IsDuel(fighter) ? LifePlace::Panel : LifePlace::OverHead;
}

/// Creates the life bar that a fighter has requested: a large one for a boss, otherwise a small one that follows the fighter.
void InGameUIManager::OnBloodCreate(const Message& message)
{
    const auto* request = message.data.Value<com::Oxbrel::Messages::CreateBloodMessage>();
    if (!request || !request->owner || !request->owner->object->ActiveInScene() || !request->owner->characterInfo
        || IsPlayerUnknown(*request->owner))
        return;
    const LifePlace place = PlaceOfLife(*request->owner);
    if (place == LifePlace::Panel)
        return;
    const bool isBoss = place == LifePlace::LargeBar;
    const Ref<Common::BaseBloodInfo> bar
        = Spawn<Common::BaseBloodInfo>(isBoss ? "BossBlood" : BarOf(*request->owner), isBoss ? bossParent : bloodParent);
    if (auto* small = dynamic_cast<Controller::BloodInfoController*>(bar.Get())) {
        const std::string* player = PlayerOf(*request->owner);
        small->alwaysShow = player || IsNamed(*request->owner);
        small->overrideOwnerName = player ? *player : "";
    }
    bar->SetFollowTransform(request->owner, isBoss ? bossParent : bloodParent, request->followTransform);
    if (isBoss) {
        bar->name = Spawn<Common::BaseBloodInfo>("FighterName", bloodParent);
        bar->name->SetFollowTransform(request->owner, bloodParent, request->followTransform);
    }
    request->owner->bloodInfo = bar;
}

/// Shows the damage of a hit: in red on the player's side, otherwise in blue for magic and in white for other hits.
void InGameUIManager::OnHitNumber(const Message& message)
{
    const auto* blow = message.data.Value<com::Oxbrel::Messages::HitNumberMessage>();
    if (!blow)
        return;
    const StageObjectTag side = blow->hurtObj ? blow->hurtObj->Tag() : StageObjectTag::Player;
    const bool isEnemy = side == StageObjectTag::Opponent || side == StageObjectTag::OpponentObstacles;
    ShowHitNumber(blow->miss, blow->crit, blow->hurt, blow->position, !isEnemy ? "hitred" : blow->isMagic ? "hitblue" : "white");
}

void InGameUIManager::ShowHitNumber(bool isMiss, bool isCrit, int32_t hurt, const glm::vec3& at, const char* color)
{
    const char* templet = isMiss ? "HitNumberMiss" : isCrit ? "HitNumberCrit" : "HitNumberNormal";
    const auto number = Spawn<Controller::HitNumberController>(templet, bloodParent);
    number->SetHitInfoPosition3D(isMiss ? 0 : float(hurt), bloodParent, at);
    if (!isMiss && !isCrit)
        number->SetColor(color);
}

/// Shows the panel of the target whom the player's hero has just hit.
void InGameUIManager::OnCharacterHit(const Message& message)
{
    const auto* blow = message.data.Value<com::Oxbrel::Messages::CharacterOnHitEveneMessage>();
    const Ref<Player> player = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (blow && player && blow->hit == Ref<BattleStageObject>(player) && blow->hurt && !blow->hurt->IsDied())
        selectTargetInfoController->targetStateObject(blow->hurt);
}

}
