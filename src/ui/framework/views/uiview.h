#pragma once

#include "platform/ease.h"
#include "platform/hold.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/viewstate.h"

namespace motion {
class Animator;
}

/// What becomes of a screen that was closed: nothing is kept, the last few are, those of the last seconds, both,
/// or it stays until the cache is cleared.
enum class CacheType : int32_t { NoCache, Queue, Time, QueueAndTime, Always };

struct UICacheVo {
    std::string name;
    CacheType cacheType = CacheType::NoCache;
    int32_t cacheTime = 60; // seconds
};

/// The root of every screen, dialog and tip: a view that the manager moves between its states. Templates write it
/// as the root element, with the screen's controller beside it:
/// `<UIView name="Mail" class="MailPanel" isBack="true" title="1021|Letters">`.
class UIView : public View {
public:
    bool isMainPanel = false; // shown at once when the template that holds it was loaded for another view
    bool isBack = false; // takes part in the title bar and its history
    bool isBackSave = true; // stays there as a place to return to
    bool isTweenNoTouch = true; // nothing can be touched while it moves
    bool isClear = true; // unused assets go with it
    bool isKept = false; // a screen that closes is destroyed, unless this or the cache keeps it
    float duration = 0.3f; // of a move, in seconds; 0 moves at once
    Ease curve = Ease::QuadInOut;
    CacheType m_cacheType = CacheType::NoCache;
    int32_t m_cacheTimeAll = 60;
    Ref<GameObject> m_bg; // lent to the main screen's common background while this shows

    /// For the title bar. `evt` replaces closing when back is pressed, `evtHelp` makes the help button appear; only
    /// what the template binds counts.
    Caption title;
    Signal<> evt, evtHelp;

    /// The settings of one state; those that the template doesn't write are the usual ones.
    ViewStateSettings& stateTransform(ViewState state);

    void SetState(ViewState state);
    void Show() { SetState(ViewState::Show); }
    void Hide() { SetState(ViewState::Hide); }
    /// At once, and nobody hears of it.
    void DirectHide();
    bool HasFinishedAnimation() const { return time >= duration; }
    /// The back and the help button of the title bar.
    void keyDownCheck();
    void keyDownHelp();
    Ref<motion::Animator> CachedAnimator() const;

    UICacheVo CacheVo() const { return { object->name, m_cacheType, m_cacheTimeAll }; }
    void CacheVo(const UICacheVo& policy);

    /// What lies in the pipeline under its name is its own from now on, and goes with it.
    void TakeData();
    /// So do the assets that were loaded for it.
    void TakeAssets();

    // Kept by the manager, the title bar and the cache.
    ViewState viewState = ViewState::Show;
    bool isMoving = false;
    float time = 0;
    bool isClickTopBack = false;
    int32_t cacheTimeCurr = 0; // seconds in the cache

    /// Tells the name of each view that has closed. Handlers fall away with their owners.
    static Signal<std::string>& HideEvent();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    void OnBeforeShow();
    void OnBeforeHideDe();
    void EnterHistory();
    void LeaveBars();

    std::array<Ref<ViewStateSettings>, 4> states_;
    bool isHideBefor_ = false;
    uint64_t dataNumber_ = 0;
    Hold data_, assets_;
};

/// On a view that isn't kept: it goes once it has come into this state.
class UIViewDestroyer : public Component {
public:
    ViewState state = ViewState::Hide;

private:
    void OnCreate() override;
    void Remove();
};
