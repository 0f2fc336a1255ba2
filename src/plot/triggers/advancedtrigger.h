#pragma once

#include "platform/component.h"
#include "platform/story/story.h"

namespace bodies {
class Collider;
}

namespace M::Common::Trigger {

enum class Event : uint8_t {
    Use,
    Entered, // Entered and Left: another collider has entered or left the object's volume
    Left,
    CollisionBegan, // CollisionBegan and CollisionEnded: a solid body has begun or ceased to touch the object's own body
    CollisionEnded,
    Start,
    Enabled,
    Disabled,
    Destroyed, // not sent when the whole scene is destroyed
    Told, // the awaited message was sent
    TalkEnded, // only for conversations in which this object has taken part, or which had no participants
    BarkEnded,
    SequenceEnded,
    None
};

/// Waits for an event in the scene, and then plays a part of the story: a sequence, a conversation, a bark (a short line above somebody's
/// head) or a message. It can also set facts that other conditions read.
///
///     <M.Common.Trigger.M_AdvancedTrigger trigger="entered" condition="gate != open" conversation="Gate" once="true"/>
///
/// Events that other objects cause need a collider on the same object.
class M_AdvancedTrigger : public Component {
public:
    /// Behaves as if the event had occurred: fires the trigger if its condition is true.
    void TryStart(Ref<GameObject> actor);
    /// Fires the trigger without testing its condition.
    void Fire(Ref<GameObject> actor);
    void OnUse() { Happened(Event::Use, object); }
    /// Returns the object that has caused the event, or null when the trigger isn't firing.
    const Ref<GameObject>& tempActor() const { return tempActor_; }

    Event trigger = Event::Use;
    std::string message; // the message for which a trigger with Event::Told waits
    std::string condition;
    story::SequenceText conditionSequence; // a sequence that is played first; the trigger fires when it is over
    std::vector<std::string> set; // facts to set, such as "gate = open"; "gate.2" is an entry of a quest
    story::SequenceText sequence;
    std::string alert; // the text of a message
    float alertDuration = 0; // in seconds; 0 for the usual time of a message
    // Functions to call, such as "Gate.Open": the name of an object in the scene, and a function of its components.
    std::vector<std::string> sendMessages;
    std::vector<std::string> setActive; // names of objects next to this one: "Gate" is enabled, "!Gate" is disabled
    std::vector<std::string> animate; // animations to play, such as "Gate.open": the name of an object and a clip
    std::string bark, conversation;
    // With Sequential, the next line follows even after a restart of the program.
    story::Story::Order barkOrder = story::Story::Order::FirstValid;
    bool allowBarksDuringConversations = false;
    bool exclusive = false; // whether conversations are left out while another one is running
    bool skipIfNoValidEntries = false; // whether conversations without any valid line are left out
    bool once = false;
    Signal<> fired;

    // The names of the objects that take part. If empty, these are this object and the one that has caused the event.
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
