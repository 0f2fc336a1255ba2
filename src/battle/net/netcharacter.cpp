#include "battle/net/netcharacter.h"

#include "battle/actors/waves/formation.h"
#include "battle/ai/fightermind.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/input/ostrelcontroller.h"
#include "battle/net/netplayerinputcontroller.h"
#include "battle/net/networkmanager.h"
#include "battle/net/utility.h"
#include "core/above/room.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"
#include "data/skills/records.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"

DESCRIBE(M::Battle::NetCharacter, autoSetCharacterInfo)
DESCRIBE(M::Battle::NetEnemy)
DESCRIBE(M::Battle::NetPlayer)
REMOTE(M::Battle::NetCharacter, SetNetCharacterInfo, Master, glm::vec3, glm::quat, glm::vec3, uint8_t, uint8_t)

using M::BaseClass::StageObjectTag;

namespace M::Battle {

namespace {

/// The first entry in the list of values with which a room creates a fighter. It defines the meaning of the others: those of a spawner's
/// formation, or whether the fighter uses its own position.
const room::Value fromWave("wave"), takesPlace(ConstUtility::NET_NETCHARACTER_AUTOSETCHARACTERINFO), isCalled("called");

bool IsFromWave(const room::List& data) { return data.size() == 7 && data[0] == fromWave; }
bool IsCalled(const room::List& data) { return data.size() == 7 && data[0] == takesPlace && data[2] == isCalled; }

}

Character& NetCharacter::Fighter() const { return *character_; }

/// Finds the fighter, and reads from the view's data whether it uses its own position.
void NetCharacter::OnCreate()
{
    character_ = object->Find<Character>();
    Initialize();
    if (auto* missed = above::room->Missed())
        missed->Add(*this, &NetCharacter::SendStateTo);
    if (const room::List& data = View()->data; data.size() >= 2 && data[0] == takesPlace)
        autoSetCharacterInfo = data[1].As(true);
}

/// Sends changed values to the other machines. Does nothing offline.
void NetCharacter::OnFrame()
{
    NetBattleStageObject::OnFrame();
    const Rooms& rooms = world.Get<Rooms>();
    if (!M_Utility::isNetGameAndServer() || rooms.IsOffline() || !rooms.IsInRoom() || !character_ || !character_->characterInfo)
        return;
    Character& fighter = *character_;
    constexpr float later = 0.2f;
    Watch(NET_ISDIED, fighter.IsDied(), 0);
    Watch(NET_CURRENTLIFEPOINTS, fighter.CurrentLifePoints(), later);
    Watch(NET_LIFEPOINTS, fighter.LifePoints(), later);
    Watch(NET_CURRENTGAUGEPOINTS, fighter.CurrentGaugePoints(), later);
    Watch(NET_GAUGEPOINTS, fighter.characterInfo->GaugePointOrig(), later);
    Watch(NET_STUNTIME1, fighter.StunTime1(), later);
    Watch(NET_CURRENTSUBSTATE, int32_t(fighter.currentSubState()), 0);
    Watch(NET_CURRENTMOVENAME, fighter.currentMoveName(), 0);
    Watch(NET_CURRENTHITRECOVER, fighter.characterInfo->currentHitRecover(), later);
    Watch(NET_ISGROUNDED, fighter.IsGrounded(), 0);
    Watch(NET_COMBOATTACK, fighter.comboAttack(), later);
    Watch(NET_HITRECOVER, int32_t(fighter.characterInfo->HitRecover()), later);
    Watch(NET_STANCE, int32_t(fighter.characterInfo->currentCombatStance()), 0);
    Watch(NET_BUFFS, Buffs(), 0);
}

/// Sends the value to the other machines within `delay` seconds, if it has changed.
void NetCharacter::Watch(uint8_t key, const room::Value& now, float delay)
{
    const auto [last, isFirst] = sent_.try_emplace(key, now);
    if (!isFirst && last->second == now)
        return;
    last->second = now;
    AddSynchronizationProperties(key, now, delay);
}

void NetCharacter::SendStateTo(const Ptr<room::Player>& late)
{
    room::List values;
    for (const auto& [key, value] : sent_) {
        values.emplace_back(key);
        values.push_back(value);
    }
    if (values.empty() || View()->Id() <= 0)
        return;
    M::Common::NetworkManager::SynchronizationProperties(View(), late, values);
    const Ref<AnmorphControl> clips = object->Find<AnmorphControl>(); // without the present clip, a dead fighter would be shown standing
    if (const AnimationData* shown = clips ? clips->GetCurrentAnimationData() : nullptr)
        View()->Call(late, "RumqRPC__playAnimation", shown->clipName, 0.f, clips->GetCurrentClipPosition(), clips->GetMirror());
}

/// Remote call: takes over a value of a fighter that another machine controls.
void NetCharacter::RumqRPC_SynchronizationProperties(uint8_t key, const room::Value& value)
{
    if (!character_ || !character_->characterInfo || character_->isLocalControl())
        return;
    Character& fighter = *character_;
    switch (key) {
    case NET_ISDIED: return fighter.IsDied(value.To<bool>());
    case NET_CURRENTLIFEPOINTS: return fighter.StoreLife(value.To<float>());
    case NET_LIFEPOINTS: return fighter.LifePoints(value.To<float>());
    case NET_CURRENTGAUGEPOINTS: return fighter.CurrentGaugePoints(value.To<float>());
    case NET_GAUGEPOINTS: return fighter.characterInfo->GaugePointOrig(value.To<float>());
    case NET_STUNTIME1: return fighter.StunTime1(value.To<float>());
    case NET_CURRENTSUBSTATE: return fighter.currentSubState(Enums::SubStates(value.To<int32_t>()));
    case NET_CURRENTMOVENAME: fighter.ControlsScript()->currentMoveName = value.To<std::string>(); return;
    case NET_CURRENTHITRECOVER: return fighter.characterInfo->currentHitRecover(value.To<float>());
    case NET_ISGROUNDED:
        if (const Ref<CharacterController> body = Controller())
            body->IsGrounded(value.To<bool>());
        return;
    case NET_COMBOATTACK: return fighter.comboAttack(value.To<int32_t>());
    case NET_HITRECOVER: return fighter.characterInfo->HitRecover(float(value.To<int32_t>()));
    case NET_STANCE: return fighter.MoveSetScript()->ChangeMoveStances(Enums::CombatStances(value.To<int32_t>()));
    case NET_BUFFS: return TakeBuffs(value.To<std::vector<int32_t>>());
    default: return;
    }
}

std::vector<int32_t> NetCharacter::Buffs()
{
    std::vector<int32_t> all;
    const auto before = std::exchange(buffEnds_, {});
    for (const Ptr<Buff::BaseBuff>& buff : character_->buff->buffs()) {
        if (!buff || buff->sId < 1 || buff->duration <= 0 || buff->sourceType & Buff::SourceType::Passive)
            continue;
        // Each end is calculated only once. Buffs count physics steps, but the room has a clock of its own, so a new result would often
        // differ by a tenth, and the whole list would be sent again.
        const auto known = std::ranges::find(before, buff, &std::pair<Ptr<Buff::BaseBuff>, int32_t>::first);
        const int32_t end = known != before.end() ? known->second : int32_t((world.Get<Rooms>().Time() + double(buff->lessTime())) * 10);
        buffEnds_.emplace_back(buff, end);
        all.insert(all.end(), { buff->sId, buff->lv, end });
    }
    return all;
}

/// Adds and removes buffs as the master has sent them. On players' machines, buffs show icons and change the costs of skills; only the
/// master lets them change life.
void NetCharacter::TakeBuffs(const std::vector<int32_t>& sentBuffs)
{
    std::vector<Ptr<Buff::BaseBuff>> kept;
    for (size_t i = 0; i + 2 < sentBuffs.size(); i += 3) {
        const auto known = std::ranges::find(receivedBuffs_, sentBuffs[i], &Buff::BaseBuff::sId);
        const auto left = float(double(sentBuffs[i + 2]) / 10 - world.Get<Rooms>().Time());
        const auto& held = character_->buff->buffs();
        // if the buff was given again, only its end changes
        if (known != receivedBuffs_.end() && std::ranges::find(held, *known) != held.end()) {
            (*known)->duration = std::max((*known)->duration, (*known)->currentTime() + left);
            kept.push_back(*known);
            continue;
        }
        const User_skill_buff row(sentBuffs[i + 1], sentBuffs[i]);
        if (left <= 0 || !row.BaseSkillBuff())
            continue;
        const Ptr<Buff::BaseBuff> buff = character_->buff->CreateBuff(Buff::SourceType::Scene, row);
        buff->probability = 1;
        buff->cd = -1;
        buff->duration = left;
        character_->buff->AddBuff(buff, buff->id);
        kept.push_back(buff);
    }
    for (const Ptr<Buff::BaseBuff>& buff : std::exchange(receivedBuffs_, kept)) {
        if (std::ranges::find(kept, buff) == kept.end())
            character_->buff->RemoveBuff(buff);
    }
}

void NetCharacter::Enter(bool isFriend)
{
    Character& fighter = *character_;
    fighter.SetLocalIsActivated(true);
    if (fighter.ControlsScript())
        fighter.ControlsScript()->introPlayed = true;
    fighter.m_stageObjectTag = isFriend ? StageObjectTag::Friend : StageObjectTag::Opponent;
    fighter.SetTag(fighter.m_stageObjectTag);
}

void NetCharacter::SetNetCharacterInfo(glm::vec3 pos, glm::quat rotation, glm::vec3 scale, uint8_t camp, uint8_t)
{
    if (!character_->IsInitialize())
        character_->Initialize();
    transform->position = pos;
    transform->rotation = rotation;
    transform->scale = scale;
    Initialize();
    // a battle server counts the first camp as friends
    Enter(M_Utility::IsOwnServer() ? camp == 0 : camp == M_Utility::GetNetPlayerProperties(ConstUtility::NETPLAYERCAMP, -1));
}

room::List NetEnemy::Data(const Tidewell::FormationData& entry, bool isFriend, bool isInvincible)
{
    return { fromWave, entry.mId, entry.spawnIndex, isFriend, isInvincible, entry.mName, entry.mRank };
}

// `false` means that the fighter doesn't use its own position. SetNetCharacterInfo places it later.
room::List NetEnemy::Data(const Called& called, int32_t master)
{
    return { takesPlace, false, isCalled, called.id, called.lv, called.isEnemy, master };
}

/// Called each time that the fighter is taken from its pool. It may have been another fighter before.
void NetEnemy::OnEnable()
{
    NetCharacter::OnEnable();
    if (!M_Utility::isNetGameAndNotServer() || !InGameManager::IsValid())
        return;
    if (IsFromWave(View()->data))
        BecomeCopy();
    else if (IsCalled(View()->data))
        BecomeCalled();
}

/// Turns this object into a fighter whom another one has summoned, as the view's data describes (see `Data`).
void NetEnemy::BecomeCalled()
{
    const room::List& data = View()->data;
    const int32_t id = data[3].To<int32_t>();
    const bool isEnemy = data[5].To<bool>();
    const Ref<RoomView> view = M_Utility::FindRoomnetView(data[6].To<int32_t>());
    const Ref<Character> master = view ? view->object->Find<Character>() : nullptr;
    const Ptr<FightRoleVo> role = GameInfo::GetEnemyFightData(id, data[4].To<int32_t>(), /*spawnIndex=*/0, isEnemy ? "enemy" : "Role");
    const Ref<Summoner> fighter = object->Find<Summoner>();
    if (!master || !role || !fighter || !fighter->Become(*role, isEnemy ? 0 : id))
        return;
    InGameManager::I()->InitSummoner(*master, *fighter, role, role->aiData ? role->aiData->name : "");
    fighter->RumqRPC_SetNetControl(true); // the room's master controls it
    fighter->StopAI();
}

void NetEnemy::BecomeCopy()
{
    const room::List& data = View()->data;
    Tidewell::FormationData entry;
    entry.mId = data[1].To<int32_t>();
    entry.spawnIndex = data[2].To<int32_t>();
    entry.mName = data[5].To<std::string>();
    entry.mRank = data[6].To<std::string>();
    const bool isFriend = data[3].To<bool>();
    const Ptr<FightRoleVo> role = GameInfo::GetEnemyFightData(entry, isFriend ? "Role" : "enemy");
    if (!role)
        return;
    Character& fighter = Fighter();
    const std::string ai = role->aiData ? role->aiData->name : "";
    if (object->tag.empty() || object->tag == ConstUtility::TagUntagged)
        object->tag = isFriend ? ConstUtility::TagFriend : ConstUtility::TagEnemy;
    FighterMind::Of(*object)->Prepare("", {}, role->aiData ? role->aiData->effect : "");
    if (isFriend)
        InGameManager::I()->InitFriend(fighter, role, ai);
    else
        InGameManager::I()->InitEnemy(fighter, role, ai, data[4].To<bool>());
    entry.Name(fighter);
    fighter.RumqRPC_SetNetControl(true); // the room's master controls it
    fighter.StopAI();
    MessageBus::SendMessage(ConstUtility::MESSAGESPAWNITEM, com::Oxbrel::Messages::SpawnItemMessage { object });
}

/// Activates the fighter as an enemy, unless its wave or SetNetCharacterInfo determines the side.
void NetEnemy::OnStart()
{
    if (M_Utility::isNetGame && autoSetCharacterInfo && !IsFromWave(View()->data))
        Enter(/*isFriend=*/false);
}

/// Removes a copy from the lists of the battle when it leaves the field.
void NetEnemy::OnDisable()
{
    if (M_Utility::isNetGameAndNotServer() && InGameManager::IsValid())
        InGameManager::I()->CleanCharacter(Fighter());
}

// Heroes

/// Determines the side of a player's hero, and creates the object that receives the player's input.
void NetPlayer::OnStart()
{
    if (!M_Utility::isNetGame || !autoSetCharacterInfo)
        return;
    SetSide();
    if (dynamic_cast<Player&>(Fighter()).isSteered)
        MakeInputController();
}

// The camps come from the roster, which is available even while the connection is lost.
void NetPlayer::SetSide()
{
    const int32_t owner = Fighter().netOwnerID(), me = above::room->OwnNumber();
    // A battle server has no camp of its own. On it, the first camp counts as friends.
    Enter(above::room->CampOf(owner) == (M_Utility::IsOwnServer() ? 0 : above::room->CampOf(me)));
    if (owner != me)
        return;
    Fighter().m_stageObjectTag = StageObjectTag::Player;
    Fighter().SetTag(StageObjectTag::Player);
}

/// Creates the object that receives the player's input, as a child of the hero. Its view id defines which player owns it.
void NetPlayer::MakeInputController()
{
    const Ref<GameObject> made = templates.Make("NetPlayerController", world, object);
    made->Find<RoomView>()->Id(View()->Id() + Fighter().netOwnerID() * room::ViewsPerMember);
    const Ref<NetPlayerInputController> controller = made->Find<NetPlayerInputController>();
    controller->character = Fighter();
    object->Find<OstrelController>()->humanController(controller);
    controller->ResetInput();
}

}
