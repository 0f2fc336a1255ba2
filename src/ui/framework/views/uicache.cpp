#include "ui/framework/views/uicache.h"

#include "core/above/town.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "platform/ui/templates.h"

DESCRIBE(UICache, QueueNum, TimeNum, Tick)
DESCRIBE(UICachePlan::Screen, name, cacheType, cacheTime)
DESCRIBE(UICachePlan, screen)

namespace {

using Screens = std::vector<Ref<UIView>>;

Ref<UICache> running;
Screens queued, timed, always; // `queued` is sorted by when the screens were last shown
const bool registered = OnFreshStart([] {
    running = nullptr;
    queued = timed = always = {};
}) && BeforeFirstScene(UICache::ShowTemplet);
/// Empties the cache at logout, since its screens show the last player's data.
const bool forgets = DataPort::AtReset(UICache::ClearCache);

bool IsQueued(const Ref<UIView>& screen)
{
    return screen->m_cacheType == CacheType::Queue || screen->m_cacheType == CacheType::QueueAndTime;
}
bool IsTimed(const Ref<UIView>& screen) { return screen->m_cacheType == CacheType::Time || screen->m_cacheType == CacheType::QueueAndTime; }
/// Returns whether a screen is closed and waits in the cache.
bool IsParked(const Ref<UIView>& screen) { return !screen->object->Active() && !screen->transform->Parent(); }

void Forget(Screens& list, const Ref<UIView>& screen) { std::erase(list, screen); }
void DropGone(Screens& list)
{
    std::erase_if(list, [](const auto& screen) { return !screen; });
}

/// Adds a screen to a list if it isn't there yet. Its time in the cache begins anew.
void AddOnce(Screens& list, const Ref<UIView>& screen)
{
    screen->cacheTimeCurr = 0;
    if (std::ranges::find(list, screen) == list.end())
        list.push_back(screen);
}

/// Adds a screen to those that were shown last. If there are too many, destroys the oldest closed one.
void AddToQueue(const Ref<UIView>& screen, int32_t longest)
{
    const bool wasIn = std::erase(queued, screen) > 0;
    queued.push_back(screen);
    if (wasIn || int32_t(queued.size()) <= longest)
        return;
    DropGone(queued);
    const auto oldest = std::ranges::find_if(queued, IsParked);
    if (oldest == queued.end())
        return;
    Forget(timed, *oldest);
    (*oldest)->object->Destroy();
    queued.erase(oldest);
}

/// Returns the cache settings of a screen, or null if its template's own settings are valid.
const UICachePlan::Screen* PlanOf(std::string_view name)
{
    if (!templates.Has("UICacheList"))
        return nullptr;
    const auto& screens = templates.Data<UICachePlan>("UICacheList")->screen;
    const auto found = std::ranges::find(screens, name, &UICachePlan::Screen::name);
    return found == screens.end() ? nullptr : &*found;
}

}

void UICache::ShowTemplet()
{
    if (running)
        running->object->Destroy(When::Now);
    running = TheWorld().Create("UICache")->Add<UICache>();
    KeepOnLoad(*running->object);
}

void UICache::OnCreate() { Repeat(TimeNum, TimeNum, "Tick"); }
void UICache::OnDestroy() { ClearCache(); }

void UICache::AddCache(const Ref<UIView>& screen)
{
    if (!running)
        return;
    if (const auto* plan = PlanOf(screen->object->name))
        screen->CacheVo({ plan->name, plan->cacheType, plan->cacheTime });
    if (screen->m_cacheType == CacheType::NoCache)
        return;
    if (const auto destroyer = screen->object->Find<UIViewDestroyer>())
        destroyer->Destroy(When::Now);
    above::town->Unmark(*screen->object); // the object isn't destroyed when the screen closes
    above::town->HideOthers(screen->object->name);
    if (IsTimed(screen))
        AddOnce(timed, screen);
    if (IsQueued(screen))
        AddToQueue(screen, running->QueueNum);
    if (screen->m_cacheType == CacheType::Always)
        AddOnce(always, screen);
}

void UICache::CloseObj(const Ref<UIView>& screen)
{
    if (!running || screen->m_cacheType == CacheType::NoCache)
        return;
    above::town->ShowOthers(screen->object->name);
    screen->transform->Parent(nullptr, Placement::KeepLocal);
    KeepOnLoad(*screen->object);
    screen->cacheTimeCurr = 0;
}

void UICache::ClearCache()
{
    for (Screens* list : { &queued, &timed, &always })
        for (const auto& screen : std::exchange(*list, {}))
            if (screen)
                screen->object->Destroy();
}

void UICache::TimeEvent()
{
    if (!running)
        return;
    for (const auto& screen : std::vector(timed)) {
        if (!screen || !IsParked(screen))
            continue;
        screen->cacheTimeCurr += running->TimeNum;
        if (screen->cacheTimeCurr < screen->m_cacheTimeAll)
            continue;
        Forget(queued, screen);
        Forget(timed, screen);
        screen->object->Destroy();
    }
    DropGone(timed);
}
