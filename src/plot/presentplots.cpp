#include "core/above/notices.h"
#include "core/above/plots.h"
#include "core/above/teach.h"
#include "game/attention.h"
#include "platform/world.h"
#include "plot/plot.h"

using M::Plot::Plot;
using M::Plot::PlotManager;

/// Blocks touches and windows that open by themselves until the plot on the same object has ended or was destroyed.
class PlotWait : public Component {
private:
    void OnCreate() override
    {
        Teach::ShowHideTeach(false);
        above::notices->Block(*this);
        attention_ = world.Get<Attention>().Take(*this);
        object->Find<Plot>()->OnCompleted.Add(*this, &PlotWait::Over);
    }
    void Over()
    {
        Teach::ShowHideTeach(true);
        above::notices->Unblock(*this);
        attention_.Release();
    }

    Hold attention_;
};
DESCRIBE(PlotWait)

namespace {

Ref<PlotWait> awaited;

/// What the layers below do with plots.
class PresentPlots : public above::Plots {
public:
    bool IsPlaying() override { return PlotManager::IsInPlot(); }
    bool Has(std::string_view id) override { return bool(PlotManager::GetPlot(id)); }
    void Play(std::string_view id, std::function<void()> started, std::function<void()> ended) override
    {
        if (const Ref<Plot> plot = PlotManager::GetPlot(id))
            plot->Play(std::move(started), std::move(ended));
        else
            Plots::Play(id, std::move(started), std::move(ended));
    }
    bool Await(std::string_view id) override
    {
        const Ref<Plot> plot = PlotManager::GetPlot(id);
        if (plot)
            awaited = plot->object->Add<PlotWait>();
        return bool(plot);
    }
    bool IsAwaited() override { return bool(awaited); }
};

const bool registered = above::plots.Provide<PresentPlots>();

}
