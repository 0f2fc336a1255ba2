#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawner.h"
#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/moves/messages.h"
#include "core/log.h"
#include "core/messagebus.h"
#include "platform/story/story.h"

// Tasks that exchange messages with the story, with alarms and with other fighters.

namespace task {

/// Sends messages to the story: those of the task, those in the fighter's row of base_ai, and those of its formation.
class AiMessage : public AiTask {
public:
    void OnAwake() override
    {
        hasSendMessage_ = false;
        own_.clear();
    }
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* names = Setting())
            own_ = values::TextForm(*names);
        std::vector<std::string> all;
        for (const std::string& names : { *message, own_, Data() ? Data()->message : std::string() })
            std::ranges::move(Parts(names), std::back_inserter(all));
        if (all.empty() || (onlyOnce && hasSendMessage_))
            return;
        hasSendMessage_ = true;
        const Ref<story::Story> story = Self()->world.Find<story::Story>();
        for (const std::string& name : story ? all : std::vector<std::string>())
            story->Tell(name);
    }

    Var<std::string> message; // names, separated by commas
    bool onlyOnce = false;

private:
    std::string own_;
    bool hasSendMessage_ = false;
};

/// Receives alarms for the fighter's wave, also while other tasks of the tree run.
class AlarmAction : public AiTask {
public:
    void OnAwake() override { MessageBus::AddListener(ConstUtility::MESSAGEALARM, *this, &AlarmAction::AlarmExecute); }
    void OnStart() override
    {
        AlarmPoint = Ref<GameObject>();
        IsAlarm = false;
        tracker_ = FindAbove<Tidewell::TidewellEnemyTracker>(Self());
    }
    Status OnTick() override { return Result(AlarmPosition.IsBound()); }
    void OnComplete() override
    {
        MessageBus::RemoveListener(ConstUtility::MESSAGEALARM, *this, &AlarmAction::AlarmExecute);
        tracker_ = nullptr;
    }

    Var<glm::vec3> AlarmPosition;
    Target AlarmPoint;
    Var<bool> IsAlarm;

private:
    /// Called for each alarm. Stores its place if it is for the fighter's wave.
    void AlarmExecute(const Message& message)
    {
        const auto* alarm = message.data.Value<com::Oxbrel::Messages::AlarmTriggerMessage>();
        if (!alarm || !tracker_ || !tracker_->spawner)
            return;
        if (std::ranges::find(alarm->IndexList, tracker_->spawner->spawnIndex) == alarm->IndexList.end())
            return;
        AlarmPosition = alarm->AlarmPosition;
        AlarmPoint = alarm->AlarmPoint;
        IsAlarm = true;
    }

    Ref<Tidewell::TidewellEnemyTracker> tracker_;
};

/// A countdown that runs only while the tree executes this task. It doesn't restart by itself, but other tasks can set its variable.
class AITimer : public AiTask {
public:
    void OnStart() override
    {
        if (const json::value* seconds = Setting()) {
            origWaitTime = values::ParsedFloat(*seconds);
            tempWaitTime = *origWaitTime;
        }
        if (recordStartTime)
            origWaitTime = float(Now());
    }
    Status OnTick() override
    {
        if (*tempWaitTime > 0) {
            const float left = *tempWaitTime - Self()->world.clock.StepLength();
            tempWaitTime = left == 0 ? -1e-6f : left; // 0 must become negative, as only that counts as over
        }
        const bool isOver = *tempWaitTime < 0 && !returnInvertResult;
        return Result(isOver != invertResult);
    }

    Var<float> tempWaitTime = 1.f; // remaining seconds
    Var<float> origWaitTime = 1.f; // seconds of the whole countdown or, with recordStartTime, the time at which it began
    bool recordStartTime = false;
    bool invertResult = false; // true: succeeds until the countdown is over, then fails
    bool returnInvertResult = false; // true: the countdown never counts as over
};

/// Sends events to the trees of the fighter's wave, each as event, variable and value: `ExternalAICall "wake,state,1|run,speed,2"`. With
/// `initController` they are sent when the fighter dies.
class ExternalAICall : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* calls = Setting())
            callDatas = values::TextForm(*calls);
        M::Battle::AiController& controller = *Mind().controller;
        for (const std::string& text : Parts(callDatas, '|')) {
            const std::vector<std::string> call = Parts(text);
            if (call.size() != 3)
                continue;
            if (initController)
                controller.SetDespawnCallData(call[0], call[1], call[2]);
            else
                controller.CallWaveAI(call[0], call[1], call[2]);
        }
    }

    std::string callDatas;
    bool initController = false;
};

/// Receives an event of ExternalAICall and sets the variable that it names.
class ExternalAIReceived : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* name = Setting())
            eventName = values::TextForm(*name);
        if (!eventName.empty() && !std::exchange(isRegistered_, true))
            Tree().On(eventName).Add(*this, &ExternalAIReceived::ReceivedEvent);
    }
    void OnEnd() override
    {
        if (std::exchange(eventReceived_, false) && unregisterOnEnd)
            Unregister();
    }
    void OnComplete() override
    {
        Unregister();
        eventReceived_ = false;
    }

    std::string eventName = "event";
    bool unregisterOnEnd = false; // true: receives only one event

private:
    void ReceivedEvent(const std::string& key, const std::string& value)
    {
        eventReceived_ = true;
        SetVariable(Tree().Vars(), key, value);
    }
    void Unregister()
    {
        if (std::exchange(isRegistered_, false))
            Tree().On(eventName).Remove(*this, &ExternalAIReceived::ReceivedEvent);
    }

    bool isRegistered_ = false, eventReceived_ = false;
};

}

DESCRIBE(task::AiMessage, message, onlyOnce)
DESCRIBE(task::AlarmAction, AlarmPosition, AlarmPoint, IsAlarm)
DESCRIBE(task::AITimer, tempWaitTime, origWaitTime, recordStartTime, invertResult, returnInvertResult)
DESCRIBE(task::ExternalAICall, callDatas, initController)
DESCRIBE(task::ExternalAIReceived, eventName, unregisterOnEnd)
