#include "plot/plot.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "core/log.h"
#include "core/theworld.h"
#include "core/timemanager.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "game/attention.h"
#include "platform/audio/mixer.h"
#include "platform/stage/set.h"
#include "platform/story/cutscene.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(M::Plot::Plot, plotID, talk, OnPlay, OnCompleted, Over)

namespace M::Plot {

namespace {

bool isLeftHidden = false; // true if a plot with `endShow` = false has ended, so that the scene is still hidden
const bool registered = OnFreshStart([] { isLeftHidden = false; });
constexpr uint8_t filmLayer = 30; // the layer of all actors in a cutscene; the cutscene's cameras show only this layer

std::vector<Ref<Plot>> All()
{
    std::vector<Ref<Plot>> plots;
    for (const Ref<GameObject>& root : TheWorld().Roots())
        std::ranges::copy(root->FindAll<Plot>(), std::back_inserter(plots));
    return plots;
}

}

// Playing a plot

std::string Plot::Name() const { return plotID.substr(plotID.rfind('/') + 1); }

bool Plot::HasFilm() const { return templates.Has(Name()); }

void Plot::Play(std::function<void()> started, std::function<void()> ended)
{
    if (isInPlot_) // a plot that is played again ends its earlier run first
        End();
    started_ = std::move(started);
    ended_ = std::move(ended);
    isInPlot_ = true;
    isOver_ = false;
    if (!object->ActiveInScene() || (!HasFilm() && !story::talks.Has(talk.empty() ? Name() : talk))) {
        spdlog::warn("没有剧情动画可播放！ {} (this cutscene has neither a film nor a talk)", plotID);
        return End();
    }
    Start(Tell());
}

/// Plays the film or, if the plot has none, its conversation. The picture is dark before and after it.
Routine Plot::Tell()
{
    isDark_ = true;
    if (startHide) {
        above::notices->Block(*this); // blocks all touches except those of conversations, which are above the blocking widget
        attention_ = world.Get<Attention>().Take(*this);
    }
    co_await above::screens->Fade(/*isOut=*/true, 1.4f);
    if (delay > 0)
        co_await (isDelayReal ? RealSeconds(delay) : Seconds(delay));
    if (HasFilm())
        UseCamera();
    if (startHide)
        HideScene();
    plotPlayed_ = true;
    OnPlay();
    if (const auto started = std::exchange(started_, nullptr))
        started();
    const Ref<story::Story> story = world.Find<story::Story>();
    if (HasFilm()) {
        const auto hero = DataPort::user ? DataPort::user->Role() : nullptr;
        const std::string own = hero && hero->BasePet() ? Name() + "_" + hero->BasePet()->urlSwf : "";
        MakeFilm(!own.empty() && templates.Has(own) ? own : Name());
    }
    co_await above::screens->Fade(/*isOut=*/false, 0.5f);
    if (!HasFilm()) { // the conversation begins only when the picture is visible again
        if (story && story->Talk(talk.empty() ? Name() : talk))
            story->talkOver.Add(*this, &Plot::Over);
        else
            isOver_ = true;
    }
    // The player may still be reading a conversation when the cutscene ends.
    co_await Until([this, story] { return isOver_ && !(story && story->Talking()); });
    co_await above::screens->Fade(/*isOut=*/true, 0.5f);
    End();
}

/// Creates the cutscene from its template, and plays it.
void Plot::MakeFilm(const std::string& name)
{
    const Ref<stage::Set> set = world.Find<stage::Set>();
    film_ = templates.Make(name, world, set ? set->object : object);
    if (const Ref<GameObject> canvas = above::screens->Front()) {
        words_ = templates.Make("DirectorGUI", world, canvas);
        words_->transform->Index(0); // so that the text is below conversations
    }
    if (startHide) { // the film's cameras see only what belongs to the film
        for (const Ref<Transform>& part : film_->FindAll<Transform>(Look::Everywhere))
            part->object->layer = filmLayer;
        for (const Ref<stage::Eye>& eye : film_->FindAll<stage::Eye>())
            eye->layers = 1u << filmLayer;
    }
    film_->Find<story::Cutscene>()->Play(name, [self = Ref<Plot>(*this)](story::Cutscene::Ending) {
        if (self)
            self->isOver_ = true;
    });
}

/// Disables the scene's cameras until the plot is over, since the cutscene has its own.
void Plot::UseCamera()
{
    for (const Ref<stage::Eye>& eye : std::vector(world.Get<stage::OnStage>().eyes)) {
        eye->object->Active(false);
        holds_.emplace_back(*this, [eye] {
            if (eye)
                eye->object->Active(true);
        });
    }
}

/// Ends the plot, whatever the reason. Restores the scene, unless it stays hidden for the next plot, and calls the callback `ended`.
void Plot::End()
{
    if (!std::exchange(isInPlot_, false))
        return;
    if (const Ref<story::Story> story = world.Find<story::Story>())
        story->talkOver.Remove(*this, &Plot::Over);
    if (film_)
        film_->Destroy(When::Now);
    if (words_)
        words_->Destroy(When::Now);
    if (!endShow && object->ActiveInScene()) {
        isLeftHidden = true;
    } else {
        // shows also what earlier plots have left hidden
        for (const Ref<Plot>& plot : std::exchange(isLeftHidden, false) ? All() : std::vector<Ref<Plot>>())
            plot->holds_.clear();
        holds_.clear();
    }
    if (plotPlayed_)
        Common::TimeManager::UpdateRealTimeScale();
    if (const Ref<GameObject> canvas = above::screens->Front(); canvas && std::exchange(isDark_, false))
        canvas->Start(above::screens->Fade(/*isOut=*/false, 0.5f));
    above::notices->Unblock(*this);
    attention_.Release();
    started_ = nullptr;
    const auto ended = std::exchange(ended_, nullptr);
    OnCompleted();
    if (ended)
        ended();
}

void Plot::OnDisable() { End(); }

// All plots of a scene

bool PlotManager::IsInPlot()
{
    return std::ranges::any_of(All(), [](const Ref<Plot>& plot) { return plot->IsInPlot(); });
}

Ref<Plot> PlotManager::GetPlot(std::string_view id)
{
    const std::vector<Ref<Plot>> plots = All();
    const auto found = id.empty() ? plots.end() : std::ranges::find(plots, id, [](const Ref<Plot>& plot) { return plot->plotID; });
    return found == plots.end() ? nullptr : *found;
}

}
