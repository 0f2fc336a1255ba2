#pragma once

#include "ui/framework/views/uiview.h"

/// Keeps some closed screens, so that opening them again takes neither a load nor a new screen. A kept one is parked:
/// inactive, and detached from everything, until its time is up or newer ones push it out.
class UICache : public Component {
public:
    /// Makes the one there is, anew if need be.
    static void ShowTemplet();
    /// A screen begins to show.
    static void AddCache(const Ref<UIView>& screen);
    /// It has closed.
    static void CloseObj(const Ref<UIView>& screen);
    /// Destroys all that are kept: before a battle, and with a new login.
    static void ClearCache();
    static void TimeEvent();

    int32_t QueueNum = 4;
    int32_t TimeNum = 10; // seconds from one look at the clock to the next

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Tick() { TimeEvent(); }
};

/// How one screen is kept, whatever its template says: `<Data name="UICacheList" class="UICachePlan"><screen .../></Data>`
struct UICachePlan {
    struct Screen {
        std::string name;
        CacheType cacheType = CacheType::NoCache;
        int32_t cacheTime = 60;
    };
    std::vector<Screen> screen;
};
