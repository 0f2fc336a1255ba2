#pragma once

#include "platform/ref.h"

#include <glm/vec3.hpp>

#include <vector>

class GameObject;
class Transform;

namespace M {
struct InGameEvent;

namespace Battle {
class BattleStageObject;
class Character;
}
}

/// Messages about fighters on the message bus. Each has a key of its own: `MessageBus::SendMessage(ConstUtility::MESSAGEHITNUMBER,
/// HitNumberMessage { ... })`.
namespace com::Oxbrel::Messages {

/// MESSAGEALARM: calls enemies to a place.
struct AlarmTriggerMessage {
    glm::vec3 AlarmPosition { 0 };
    Ref<GameObject> AlarmPoint;
    std::vector<int32_t> IndexList; // spawnIndex of the spawners whose enemies are called
};

/// MESSAGECHARACTERDIED: sent when a fighter dies.
struct CharacterDiedEveneMessage {
    Ref<M::Battle::BattleStageObject> died, killer;
};

/// MESSAGECHARACTERHIT: sent when an attacker has struck a target.
struct CharacterOnHitEveneMessage {
    Ref<M::Battle::BattleStageObject> hit, hurt; // `hit` is the attacker, `hurt` the target
    float hurtValue = 0;
};

/// MESSAGEBLOODCREATE: requests a life bar for a fighter.
struct CreateBloodMessage {
    Ref<M::Battle::Character> owner;
    Ref<Transform> followTransform;
};

/// MESSAGEHITNUMBER: reports the damage of a hit, or a miss, which is shown as a number.
struct HitNumberMessage {
    Ref<M::Battle::BattleStageObject> obj, hurtObj; // the attacker and the target
    int32_t hurt = 0; // the number to show
    float lost = 0; // life points that the target has really lost
    bool miss = false, crit = false, isMagic = false;
    glm::vec3 position { 0 };
};

/// MESSAGEHITSCORE: sent when a hit does damage for the first time.
struct HitScoreMessage {
    Ref<M::Battle::BattleStageObject> attacker;
    int32_t skillType = 0; // see User_skill::Type
};

/// MESSAGEINGAMEEVENT: an event for the battle's user interface. The second key of the message is the name of the event's type.
struct InGameEventMessage {
    Ptr<const M::InGameEvent> ingameEvent;
};

/// MESSAGESPAWNITEM: sent when a spawner has created a fighter.
struct SpawnItemMessage {
    Ref<GameObject> scenode;
};

}
