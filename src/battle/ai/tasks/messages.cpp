#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawner.h"
#include "battle/ai/tasks/aitask.h"
#include "battle/fighter/moves/messages.h"
#include "core/log.h"
#include "core/messagebus.h"
#include "platform/story/story.h"

// Between a fighter's tree and the world around it.

namespace task {

/// Tells the plot that something has happened: the task's own messages, those in the fighter's row, and those of its wave.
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

    Var<std::string> message; // names with commas between
    bool onlyOnce = false;

private:
    std::string own_;
    bool hasSendMessage_ = false;
};

/// Hears alarms for the fighter's wave, also while other tasks run.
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

/// A countdown that goes on only while it is asked. It never refills itself: other tasks may, through the variable.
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
            tempWaitTime = left == 0 ? -1e-6f : left; // a wait that ends exactly is over, too
        }
        const bool isOver = *tempWaitTime < 0 && !returnInvertResult;
        return Result(isOver != invertResult);
    }

    Var<float> tempWaitTime = 1.f; // what is left
    Var<float> origWaitTime = 1.f; // the whole wait, or when it began
    bool recordStartTime = false;
    bool invertResult = false; // succeeds until the time is over
    bool returnInvertResult = false; // it is never over
};

/// Calls the fighter's comrades: `ExternalAICall "wake,state,1|run,speed,2"`. With `initController` they hear it when the fighter dies.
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

/// Hears such a call, and sets the tree's variable that it names.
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
    bool unregisterOnEnd = false; // hears no second one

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
