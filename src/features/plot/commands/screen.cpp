#include "core/constutility.h"
#include "core/messagebus.h"
#include "core/timemanager.h"
#include "features/plot/model/plotmanager.h"
#include "platform/story/sequence.h"
#include "ui/common/notices/tipsys.h"
#include "ui/common/widgets/screenfade.h"

// What sequences do to the picture and to time.

namespace command {

/// Covers the picture with a colour, or uncovers it. A later fade takes the cover over. It goes when the command ends; with `keep` that is
/// when its sequence is closed.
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
    int32_t order = 1000; // without effect: the cover always lies over everything
    bool blocks = false; // touches
    int32_t wait = 0; // frames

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

class M_ShowAlert : public Command {
public:
    void OnStart() override
    {
        if (!message.empty())
            TipSys::Say(message, false, duration);
    }

    std::string message;
    float duration = 0; // seconds; 0 is a notice's usual time
};

/// Slow motion while somebody speaks.
class DilogueGameSpeed : public Command {
public:
    void OnStart() override
    {
        M::Common::TimeManager::DialogueGameSpeed = std::max(0.00001f, speed);
        M::Common::TimeManager::UpdateRealTimeScale();
    }

    float speed = 1;
};

/// Shows or hides the interface of a battle.
class ShowMainUI : public Command {
public:
    void OnStart() override { MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, std::pair(show, kind)); }

    bool show = true;
    int32_t kind = 0;
};

/// Plays a plot of the scene and lasts as long as it.
class PlayPlot : public Command {
public:
    void OnStart() override
    {
        if (const Ref<M::Plot::Plot> found = M::Plot::PlotManager::GetPlot(plot))
            Run(Play(found));
    }

    std::string plot;
    int32_t plotType = 0; // 0 town, 1 battle; without effect, as the plot finds out by itself
    float plotDelay = 0;
    bool unScaleTime = false;
    bool startHide = true, endShow = true; // see Plot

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
