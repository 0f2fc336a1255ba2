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

/// In a room heroes have large bars with the names of their players. Null in other battles, and for enemies of the game.
Ptr<NetPlayerInfo> PlayerOf(const Character& owner)
{
    return NetInGameManager::IsValid() ? NetInGameManager::I()->GetNetPlayerInfo(owner.netOwnerID()) : nullptr;
}

/// A slow line brings the heroes before their players' names. They ask again in the next frame.
bool IsPlayerUnknown(const Character& owner)
{
    return NetInGameManager::IsValid() && owner.netOwnerID() > 0 && owner.fightRoleVo() && !PlayerOf(owner);
}

/// In a room everybody has a bar with a name, but for the boss's crowd.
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

/// In a room's duel the opponent has a panel, too, unless the fallen come back there. It lies where a bar over the head would be.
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

/// The colour is for ordinary blows.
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
