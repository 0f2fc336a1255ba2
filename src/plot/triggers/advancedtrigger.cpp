#include "plot/triggers/advancedtrigger.h"

#include "core/prefs.h"
#include "platform/bodies/collider.h"
#include "platform/bodies/space.h"
#include "platform/gameobject.h"
#include "platform/stage/body.h"
#include "platform/text/facts.h"
#include "platform/world.h"
#include "ui/common/notices/tipsys.h"

DESCRIBE(M::Common::Trigger::M_AdvancedTrigger, trigger, message, condition, conditionSequence, set, sequence, alert, alertDuration,
    sendMessages, setActive, animate, bark, conversation, barkOrder, allowBarksDuringConversations, exclusive, skipIfNoValidEntries, once,
    fired, sequenceSpeaker, sequenceListener, barker, conversationActor, conversationConversant, OnUse)

namespace M::Common::Trigger {

void M_AdvancedTrigger::OnCreate()
{
    if (const Ref<bodies::Collider> volume = object->Find<bodies::Collider>()) {
        volume->entered.Add(*this, &M_AdvancedTrigger::OnEntered);
        volume->left.Add(*this, &M_AdvancedTrigger::OnLeft);
        world.Get<bodies::Space>().table.Touch(volume->layer, { volume->layer }); // so that the collider notices others on its own layer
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

/// Returns whether the whole scene is being destroyed. No trigger fires then.
bool M_AdvancedTrigger::IsSceneEnding() const
{
    Ref<GameObject> top = object;
    while (top->transform->Parent())
        top = top->transform->Parent();
    return top != object && top->IsEnding();
}

/// Called when another collider has entered this object's volume, or touches its solid body.
void M_AdvancedTrigger::OnEntered(Ref<bodies::Collider> other)
{
    const bool isVolume = object->Find<bodies::Collider>()->IsVolume() || other->IsVolume();
    Happened(isVolume ? Event::Entered : Event::CollisionBegan, other->object);
}

/// Called when another collider has left this object's volume, or no longer touches its solid body.
void M_AdvancedTrigger::OnLeft(Ref<bodies::Collider> other)
{
    const bool isVolume = object->Find<bodies::Collider>()->IsVolume() || (other && other->IsVolume());
    Happened(isVolume ? Event::Left : Event::CollisionEnded, other ? other->object : nullptr);
}

void M_AdvancedTrigger::OnTalkOver() { Ended(Event::TalkEnded, story_->TalkRoles()); }

/// Reports the end of a conversation, bark or sequence, if this object has taken part in it. The other participant counts as the actor.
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

/// Tries to fire the trigger if this is the event for which it waits.
void M_AdvancedTrigger::Happened(Event event, const Ref<GameObject>& actor)
{
    if (event == trigger)
        TryStart(actor);
}

/// Returns whether the trigger's condition is true.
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

/// Cancels the condition's sequence, so that the trigger doesn't fire.
void M_AdvancedTrigger::StopWaiting()
{
    if (const Ref<story::Sequence> before = std::exchange(waits_, nullptr)) {
        before->ended.Remove(*this, &M_AdvancedTrigger::OnReady);
        before->Close();
    }
}

/// Called when the condition's sequence is over. Fires the trigger if the condition is still true.
void M_AdvancedTrigger::OnReady()
{
    waits_ = nullptr;
    if (object->ActiveInScene() && Holds())
        Fire(actor_);
}

/// Returns the object with this name, or `usual` if the name is empty.
Ref<GameObject> M_AdvancedTrigger::Named(const std::string& name, const Ref<GameObject>& usual) const
{
    return name.empty() ? usual : world.Find(name);
}

/// Plays a bark. If its lines are played in order, the next one is stored on the device, so that it follows after a restart of the program.
void M_AdvancedTrigger::Bark()
{
    const std::string key = "Bark_Index" + bark;
    const bool isKept = barkOrder == story::Story::Order::Sequential;
    size_t& next = story_->Barked(bark);
    if (isKept && next == 0)
        next = size_t(std::max(0, Prefs().Get(key, 0)));
    if (story_->Bark(bark, Named(barker, object), barkOrder) && isKept)
        Prefs().Set(key, int32_t(next));
}

void M_AdvancedTrigger::Fire(Ref<GameObject> actor)
{
    if (!story_)
        return;
    isStarting_ = true;
    const Hold starts(*this, [this] { // also resets them if one of the following steps throws
        tempActor_ = nullptr;
        isStarting_ = false;
    });
    isOver_ = once;
    tempActor_ = actor;
    for (const std::string_view fact : set)
        if (const size_t equals = fact.find('='); equals != fact.npos)
            story_->facts->Set(text::Trim(fact.substr(0, equals)), text::Fact(text::Trim(fact.substr(equals + 1))));
    if (!sequence.text.empty())
        story_->Play(sequence.text, { Named(sequenceSpeaker, object), Named(sequenceListener, actor) });
    if (!alert.empty())
        TipSys::Say(alert, /*isWait=*/false, alertDuration);
    for (const std::string& each : sendMessages) {
        const size_t dot = each.rfind('.');
        story::Send(world.Find(each.substr(0, dot)), each.substr(dot + 1));
    }
    for (const std::string_view name : setActive) {
        const bool isOff = name.starts_with('!');
        const Ref<GameObject> parent = transform->Parent();
        if (const Ref<GameObject> found = parent ? parent->transform->Find(name.substr(isOff)) : nullptr)
            found->Active(!isOff);
    }
    for (const std::string& each : animate) {
        const size_t dot = each.rfind('.');
        const Ref<GameObject> found = world.Find(each.substr(0, dot));
        if (const auto body = found ? found->Find<stage::Body>() : nullptr)
            body->Play(each.substr(dot + 1));
    }
    fired();
    if (!bark.empty() && (allowBarksDuringConversations || !story_->Talking()))
        Bark();
    if (!conversation.empty() && !(exclusive && story_->Talking()) && !(skipIfNoValidEntries && !story_->HasLines(conversation)))
        story_->Talk(conversation, { Named(conversationActor, actor), Named(conversationConversant, object) });
}

}
