#pragma once

#include "platform/component.h"
#include "platform/story/story.h"

namespace bodies {
class Collider;
}

namespace M::Common::Trigger {

enum class Event : uint8_t {
    Use,
    Entered, // its volume, or left it
    Left,
    CollisionBegan, // with its solid body
    CollisionEnded,
    Start,
    Enabled,
    Disabled,
    Destroyed, // but not with its whole scene
    Told,
    TalkEnded, // one that its object took part in, or in which nobody did
    BarkEnded,
    SequenceEnded,
    None
};

/// Waits for something to happen in its scene, and then tells a piece of the story: a sequence, a conversation, some words over somebody's
/// head, a notice, a fact that other conditions ask for.
///
///     <M.Common.Trigger.M_AdvancedTrigger trigger="entered" condition="gate != open" conversation="Gate" once="true"/>
///
/// What others do to it needs a collider on the same object.
class M_AdvancedTrigger : public Component {
public:
    /// Happens as if the event had, but the condition still counts.
    void TryStart(Ref<GameObject> actor);
    /// Fires without testing the trigger's conditions.
    void Fire(Ref<GameObject> actor);
    void OnUse() { Happened(Event::Use, object); }
    /// The one who fires it, as long as it does.
    const Ref<GameObject>& tempActor() const { return tempActor_; }

    Event trigger = Event::Use;
    std::string message; // that Event::Told waits for
    std::string condition;
    story::SequenceText conditionSequence; // is played first; what follows waits for its end
    std::vector<std::string> set; // "gate = open"; an entry of a quest is called "gate.2"
    story::SequenceText sequence;
    std::string alert; // a notice
    float alertDuration = 0; // seconds; 0 is its usual time
    std::vector<std::string> sendMessages; // "Gate.Open": an object of the scene, and an operation of its components
    std::vector<std::string> setActive; // "Gate", which lies beside this object, appears, and "!Gate" goes
    std::vector<std::string> animate; // "Gate.open": a figure, and its clip
    std::string bark, conversation;
    story::Story::Order barkOrder = story::Story::Order::FirstValid; // one line after the other goes on at the next start of the game
    bool allowBarksDuringConversations = false;
    bool exclusive = false; // no conversation ends another one
    bool skipIfNoValidEntries = false; // a conversation in which nobody would say anything doesn't begin
    bool once = false;
    Signal<> fired;

    // Who takes part, by the names of objects. Otherwise it is this object, with the one who fires it.
    std::string sequenceSpeaker, sequenceListener, barker, conversationActor, conversationConversant;

private:
    void OnCreate() override;
    void OnStart() override { Happened(Event::Start, object); }
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnEntered(Ref<bodies::Collider> other);
    void OnLeft(Ref<bodies::Collider> other);
    void OnTold(std::string told);
    void OnTalkOver();
    void OnBarkOver(story::Roles who) { Ended(Event::BarkEnded, who); }
    void OnSequenceOver(story::Roles who) { Ended(Event::SequenceEnded, who); }
    void Ended(Event event, const story::Roles& who);
    bool IsSceneEnding() const;
    void OnReady();
    void StopWaiting();
    void Happened(Event event, const Ref<GameObject>& actor);
    bool Holds() const;
    Ref<GameObject> Named(const std::string& name, const Ref<GameObject>& usual) const;
    void Bark();

    Ref<story::Story> story_;
    Ref<story::Sequence> waits_;
    Ref<GameObject> tempActor_, actor_;
    bool isStarting_ = false, isOver_ = false;
};

}
