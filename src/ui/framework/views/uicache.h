#pragma once

#include "ui/framework/views/uiview.h"

/// Caches closed screens, so that they open again without loading. A cached screen is inactive and detached from the scene until
/// its time is up or newer ones replace it.
class UICache : public Component {
public:
    /// Creates the cache. An existing one is destroyed together with its screens.
    static void ShowTemplet();
    /// Called when a screen is shown. Registers the screen if it will be cached when it closes.
    static void AddCache(const Ref<UIView>& screen);
    /// Called when a screen has closed. Detaches a cached screen from the scene, so that it outlives the scene.
    static void CloseObj(const Ref<UIView>& screen);
    /// Destroys all cached screens, before a battle and after a login.
    static void ClearCache();
    /// Destroys closed screens whose time in the cache is over.
    static void TimeEvent();

    int32_t QueueNum = 4;
    int32_t TimeNum = 10; // interval in seconds for checking the time

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Tick() { TimeEvent(); }
};

/// The cache settings of one screen, which override its template: `<Data name="UICacheList" class="UICachePlan"><screen
/// .../></Data>`
struct UICachePlan {
    struct Screen {
        std::string name;
        CacheType cacheType = CacheType::NoCache;
        int32_t cacheTime = 60;
    };
    std::vector<Screen> screen;
};
