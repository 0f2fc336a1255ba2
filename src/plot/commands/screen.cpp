#include "core/constutility.h"
#include "core/messagebus.h"
#include "core/timemanager.h"
#include "platform/story/sequence.h"
#include "plot/plot.h"
#include "ui/common/notices/tipsys.h"
#include "ui/framework/effects/screenfade.h"

// Commands for sequences that change the picture and the speed of time.

namespace command {

/// Fades the picture to a colour, or back. The colour disappears when the command ends; with `keep`, that is when the sequence is closed. A
/// later M_Fade takes over the colour of an earlier one.
class M_Fade : public Command {
public:
    void OnStart() override
    {
        current = number = ++last;
        Run(Go());
    }
    void OnEnd() override
    {
        if (current == number)
            ScreenFade::Remove();
    }

    std::string direction;
    float duration = 0;
    std::string color = "#000000";
    bool keep = false;
    int32_t order = 1000; // has no effect, as the colour always covers everything
    bool blocks = false; // whether touches are blocked
    int32_t wait = 0; // frames to wait before the fade begins

private:
    Routine Go()
    {
        constexpr float shortest = 0.05f;
        const bool isIn = direction.size() == 2 && std::tolower(direction[0]) == 'i' && std::tolower(direction[1]) == 'n';
        if (duration > shortest)
            co_await ScreenFade::Fade(!isIn, duration, { color, blocks, wait });
        if (keep)
            co_await Until([this] { return current != number; });
    }

    static inline int32_t last = 0, current = 0;
    int32_t number = 0;
};

/// Shows a short message.
class M_ShowAlert : public Command {
public:
    void OnStart() override
    {
        if (!message.empty())
            TipSys::Say(message, /*isWait=*/false, duration);
    }

    std::string message;
    float duration = 0; // in seconds; 0 for the usual time of a message
};

/// Changes the speed of the game during a conversation.
class DilogueGameSpeed : public Command {
public:
    void OnStart() override
    {
        M::Common::TimeManager::DialogueGameSpeed = std::max(0.00001f, speed);
        M::Common::TimeManager::UpdateRealTimeScale();
    }

    float speed = 1;
};

/// Shows or hides the user interface of a battle.
class ShowMainUI : public Command {
public:
    void OnStart() override { MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, std::pair(show, kind)); }

    bool show = true;
    int32_t kind = 0;
};

/// Plays a plot of the scene. The command ends when the plot is over.
class PlayPlot : public Command {
public:
    void OnStart() override
    {
        if (const Ref<M::Plot::Plot> found = M::Plot::PlotManager::GetPlot(plot))
            Run(Play(found));
    }

    std::string plot;
    int32_t plotType = 0; // 0 for town, 1 for battle; has no effect, as the plot detects that itself
    float plotDelay = 0;
    bool unScaleTime = false;
    bool startHide = true, endShow = true; // see the fields of the same names in Plot

private:
    Routine Play(Ref<M::Plot::Plot> found)
    {
        found->startHide = startHide;
        found->endShow = endShow;
        found->delay = plotDelay;
        found->isDelayReal = unScaleTime;
        found->Play();
        co_await Until([found] { return !found || !found->IsInPlot(); });
    }
};

}

DESCRIBE(command::M_Fade, direction, duration, color, keep, order, blocks, wait)
DESCRIBE(command::M_ShowAlert, message, duration)
DESCRIBE(command::DilogueGameSpeed, speed)
DESCRIBE(command::ShowMainUI, show, kind)
DESCRIBE(command::PlayPlot, plot, plotType, plotDelay, unScaleTime, startHide, endShow)
