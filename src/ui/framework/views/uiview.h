#pragma once

#include "platform/ease.h"
#include "platform/hold.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/viewstate.h"

namespace motion {
class Animator;
}

/// How a closed screen is cached: not at all, among the last few, for some seconds, both, or until the cache is cleared.
enum class CacheType : int32_t { NoCache, Queue, Time, QueueAndTime, Always };

struct UICacheVo {
    std::string name;
    CacheType cacheType = CacheType::NoCache;
    int32_t cacheTime = 60; // in seconds
};

/// The root of every screen, dialog and tip. UIViewManager moves it between its states. Templates write it as the root element,
/// with the screen's controller as its class: `<UIView name="Mail" class="MailPanel" isBack="true" title="1021|Letters">`.
class UIView : public View {
public:
    bool isMainPanel = false; // shown at once when the template that contains it was loaded for another view
    bool isBack = false; // appears in the title bar and its history
    bool isBackSave = true; // stays in the history, so that "back" can return to it
    bool isTweenNoTouch = true; // touches are blocked while it is animated
    bool isClear = true; // unused assets are released with it
    bool isKept = false; // the closed screen stays in memory; others are destroyed, unless the cache keeps them
    float duration = 0.3f; // duration of the animation in seconds; 0 for none
    Ease curve = Ease::QuadInOut;
    CacheType m_cacheType = CacheType::NoCache;
    int32_t m_cacheTimeAll = 60;
    Ref<GameObject> m_bg; // moved to the common background of the main screen while the view is visible

    /// For the title bar. A handler of `evt` replaces closing the screen with "back"; a handler of `evtHelp` makes the help
    /// button visible. Only handlers that the template binds count.
    Caption title;
    Signal<> evt, evtHelp;

    /// Returns the settings of one state. Those that the template doesn't set have their defaults.
    ViewStateSettings& stateTransform(ViewState state);

    /// Starts the animation that belongs to a state, if the view has an animator. The state itself is changed by UIViewManager.
    void SetState(ViewState state);
    void Show() { SetState(ViewState::Show); }
    void Hide() { SetState(ViewState::Hide); }
    /// Hides the view at once, without animation and signals.
    void DirectHide();
    bool HasFinishedAnimation() const { return time >= duration; }
    /// Called for the back and the help button of the title bar.
    void keyDownCheck();
    void keyDownHelp();
    Ref<motion::Animator> CachedAnimator() const;

    UICacheVo CacheVo() const { return { object->name, m_cacheType, m_cacheTimeAll }; }
    void CacheVo(const UICacheVo& policy);

    /// Takes over the data that UIViewPipeline has for this view, which is then removed together with the view.
    void TakeData();
    /// Takes over the assets that were loaded for this view. They are released together with it.
    void TakeAssets();

    // Maintained by the manager, the title bar and the cache.
    ViewState viewState = ViewState::Show;
    bool isMoving = false;
    float time = 0;
    bool isClickTopBack = false;
    int32_t cacheTimeCurr = 0; // time in the cache, in seconds

    /// Sent with the name of each view that has closed. Handlers are removed when their owner dies.
    static Signal<std::string>& HideEvent();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;
    bool LetsClick(const Widget&) const override;

private:
    void OnBeforeShow();
    void OnBeforeHideDe();
    void EnterHistory();
    void LeaveBars();

    std::array<Ref<ViewStateSettings>, 4> states_;
    bool isHideBefor_ = false; // whether the view has closed regularly before it is destroyed
    uint64_t dataNumber_ = 0;
    Hold data_, assets_;
};

/// Destroys its view once that has reached this state, unless the view is kept.
class UIViewDestroyer : public Component {
public:
    ViewState state = ViewState::Hide;

private:
    void OnCreate() override;
    void Remove();
};
