/*
 * Runs a plot as a conversation of the one story teller, which is created before the first scene
 * and kept through all of them. Play starts the talk and waits for talkOver, which leads to End.
 * PlotManager searches the plots under its own object.
 */
#include "features/plot/model/plotmanager.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "platform/story/story.h"

DESCRIBE(M::Plot::Plot, id, talk, OnPlay, OnCompleted)
DESCRIBE(M::Plot::PlotManager)

namespace M::Plot {

/// Tells conversations and runs sequences in all scenes.
static const bool isKnown = BeforeFirstScene([] {
    const Ref<GameObject> teller = TheWorld().Create("Story");
    teller->Add<story::Story>();
    KeepOnLoad(*teller);
});

void Plot::Play(std::function<void()> started, std::function<void()> ended)
{
    // Set before OnPlay, so that listeners already find the plot running.
    ended_ = std::move(ended);
    isInPlot_ = true;
    OnPlay();
    if (started)
        started();
    const auto story = world.Find<story::Story>();
    // With nothing to tell, `ended` is called before Play returns.
    if (!story || !story->Talk(talk.empty() ? id : talk))
        return End();
    story->talkOver.Add(*this, &Plot::End);
}

void Plot::End()
{
    // Otherwise the end of a later conversation would end this plot again.
    if (const auto story = world.Find<story::Story>())
        story->talkOver.Remove(*this, &Plot::End);
    isInPlot_ = false;
    OnCompleted();
    // Emptied before the call, so that `ended` may start this plot anew without losing its new
    // callback.
    if (const auto ended = std::exchange(ended_, nullptr))
        ended();
}

bool PlotManager::IsValid() { return static_cast<bool>(TheWorld().Find<PlotManager>()); }

bool PlotManager::IsInPlot()
{
    const auto manager = TheWorld().Find<PlotManager>();
    return manager && std::ranges::any_of(manager->object->FindAll<Plot>(), [](const Ref<Plot>& plot) { return plot->IsInPlot(); });
}

Ref<Plot> PlotManager::GetPlot(std::string_view id)
{
    const auto manager = TheWorld().Find<PlotManager>();
    for (const auto& plot : manager ? manager->object->FindAll<Plot>() : std::vector<Ref<Plot>>()) {
        if (plot->id == id)
            return plot;
    }
    return nullptr;
}

}
