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

/// What fighters tell the rest of the game over the message bus, each by its own key:
/// `MessageBus::SendMessage(ConstUtility::MESSAGEHITNUMBER, HitNumberMessage { ... })`.
namespace com::Oxbrel::Messages {

/// MESSAGEALARM: enemies are called to a place.
struct AlarmTriggerMessage {
    glm::vec3 AlarmPosition { 0 };
    Ref<GameObject> AlarmPoint;
    std::vector<int32_t> IndexList; // of the spawners whose enemies come
};

/// MESSAGECHARACTERDIED
struct CharacterDiedEveneMessage {
    Ref<M::Battle::BattleStageObject> died, killer;
};

/// MESSAGECHARACTERHIT
struct CharacterOnHitEveneMessage {
    Ref<M::Battle::BattleStageObject> hit, hurt; // who struck, and who was struck
    float hurtValue = 0;
};

/// MESSAGEBLOODCREATE: a fighter wants a life bar.
struct CreateBloodMessage {
    Ref<M::Battle::Character> owner;
    Ref<Transform> followTransform;
};

/// MESSAGEHITNUMBER
struct HitNumberMessage {
    Ref<M::Battle::BattleStageObject> obj, hurtObj; // who struck, and who was struck
    int32_t hurt = 0; // as shown
    float lost = 0; // of its life
    bool miss = false, crit = false, isMagic = false;
    glm::vec3 position { 0 };
};

/// MESSAGEHITSCORE
struct HitScoreMessage {
    Ref<M::Battle::BattleStageObject> attacker;
    int32_t skillType = 0; // as User_skill::Type
};

/// MESSAGEINGAMEEVENT, for the name of the event's type.
struct InGameEventMessage {
    Ptr<const M::InGameEvent> ingameEvent;
};

/// MESSAGESPAWNITEM
struct SpawnItemMessage {
    Ref<GameObject> scenode;
};

}
