#include "features/plot/triggers/advancedtrigger.h"

#include "platform/bodies/collider.h"
#include "platform/gameobject.h"
#include "platform/text/facts.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Common::Trigger::M_AdvancedTrigger, trigger, message, condition, conditionSequence, set, sequence, alert, sendMessages, bark,
    conversation, barkOrder, allowBarksDuringConversations, exclusive, once, OnUse)

namespace M::Common::Trigger {

void M_AdvancedTrigger::OnCreate()
{
    if (const Ref<bodies::Collider> volume = object->Find<bodies::Collider>()) {
        volume->entered.Add(*this, &M_AdvancedTrigger::OnEntered);
        volume->left.Add(*this, &M_AdvancedTrigger::OnLeft);
    }
    story_ = world.Find<story::Story>();
    if (!story_)
        return;
    story_->told.Add(*this, &M_AdvancedTrigger::OnTold);
    story_->talkOver.Add(*this, &M_AdvancedTrigger::OnTalkOver);
    story_->barkOver.Add(*this, &M_AdvancedTrigger::OnBarkOver);
    story_->sequenceOver.Add(*this, &M_AdvancedTrigger::OnSequenceOver);
}

void M_AdvancedTrigger::OnEnable() { Happened(Event::Enabled, object); }

void M_AdvancedTrigger::OnDisable()
{
    StopWaiting();
    if (!IsSceneEnding())
        Happened(Event::Disabled, object);
}

void M_AdvancedTrigger::OnDestroy()
{
    if (!IsSceneEnding())
        Happened(Event::Destroyed, object);
}

/// What ends with its scene, or with the program, has nothing to tell.
bool M_AdvancedTrigger::IsSceneEnding() const
{
    Ref<GameObject> top = object;
    while (top->transform->Parent())
        top = top->transform->Parent();
    return top != object && top->IsEnding();
}

void M_AdvancedTrigger::OnEntered(Ref<bodies::Collider> other)
{
    const bool isVolume = object->Find<bodies::Collider>()->IsVolume() || other->IsVolume();
    Happened(isVolume ? Event::Entered : Event::CollisionBegan, other->object);
}

void M_AdvancedTrigger::OnLeft(Ref<bodies::Collider> other)
{
    const bool isVolume = object->Find<bodies::Collider>()->IsVolume() || (other && other->IsVolume());
    Happened(isVolume ? Event::Left : Event::CollisionEnded, other ? other->object : nullptr);
}

void M_AdvancedTrigger::OnTalkOver() { Ended(Event::TalkEnded, story_->TalkRoles()); }

/// Those who took part hear of it, with the other one as the actor.
void M_AdvancedTrigger::Ended(Event event, const story::Roles& who)
{
    if (!who.speaker && !who.listener)
        Happened(event, object);
    else if (who.speaker == object)
        Happened(event, who.listener);
    else if (who.listener == object)
        Happened(event, who.speaker);
}

void M_AdvancedTrigger::OnTold(std::string told)
{
    if (told == message)
        Happened(Event::Told, object);
}

void M_AdvancedTrigger::Happened(Event event, const Ref<GameObject>& actor)
{
    if (event == trigger)
        TryStart(actor);
}

bool M_AdvancedTrigger::Holds() const { return story_ && text::Test(condition).Holds(*story_->facts); }

void M_AdvancedTrigger::TryStart(Ref<GameObject> actor)
{
    if (isStarting_ || isOver_ || !Holds())
        return;
    if (conditionSequence.text.empty())
        return Fire(actor);
    StopWaiting();
    actor_ = actor;
    waits_ = story_->Play(conditionSequence.text, { actor, nullptr });
    if (waits_ && !waits_->Over())
        waits_->ended.Add(*this, &M_AdvancedTrigger::OnReady);
    else
        OnReady();
}

/// Ends the sequence that is played first, without going on.
void M_AdvancedTrigger::StopWaiting()
{
    if (const Ref<story::Sequence> before = std::exchange(waits_, nullptr)) {
        before->ended.Remove(*this, &M_AdvancedTrigger::OnReady);
        before->Close();
    }
}

/// The condition must still hold.
void M_AdvancedTrigger::OnReady()
{
    waits_ = nullptr;
    if (object->ActiveInScene() && Holds())
        Fire(actor_);
}

void M_AdvancedTrigger::Fire(Ref<GameObject> actor)
{
    if (!story_)
        return;
    isStarting_ = true;
    isOver_ = once;
    tempActor_ = actor;
    if (const size_t equals = set.find('='); equals != set.npos)
        story_->facts->Set(
            text::Trim(std::string_view(set).substr(0, equals)), text::Fact(text::Trim(std::string_view(set).substr(equals + 1))));
    if (!sequence.text.empty())
        story_->Play(sequence.text, { object, actor });
    if (!alert.empty())
        TipPort::ViewSys(alert);
    for (const std::string& each : sendMessages) {
        const size_t dot = each.rfind('.');
        story::Send(world.Find(each.substr(0, dot)), each.substr(dot + 1));
    }
    if (!bark.empty() && (allowBarksDuringConversations || !story_->Talking()))
        story_->Bark(bark, object, barkOrder);
    if (!conversation.empty() && !(exclusive && story_->Talking()))
        story_->Talk(conversation, { actor, object });
    tempActor_ = nullptr;
    isStarting_ = false;
}

}
