#pragma once

#include "assets/packs/assetbundletrack.h"
#include "assets/loading/sceneload.h"

class LoadProgressUI;

/// One part of the work whose progress a loading screen shows.
struct LoadingProgressInfo {
    enum class ProgressType : int32_t { None = -1, Level, Resources, Custom };
    using Call = std::function<void(Ref<LoadProgressUI>, Ptr<LoadingProgressInfo>)>;

    /// Returns the progress from 0 to 1, or for the type Custom from 0 to `maxProgress`.
    float CurrentProcress() const;
    float CustomProgress() const { return customProgress; }
    /// Sets the progress, which never decreases. If `to` is above 0, the progress then grows by itself to that value within `time` seconds,
    /// until a greater value is set. Typical calls are (0, 55, 1) at the start and (100, -1, -1) at the end.
    void SetCustomProgress(float value, float to = -1, float time = -1);
    /// Advances the progress by a frame, and calls the callbacks of this part of the work.
    static void Update(const Ptr<LoadingProgressInfo>& info, LoadProgressUI& screen);

    ProgressType Type = ProgressType::Custom;
    float maxProgress = 1; // for the type Custom: the progress at which it is complete, and its weight in the sum
    SceneLoad levelAsync;
    BundleLoad resourcesRequest;
    Call onUpdate, onCompleted;
    bool isDone = false;

private:
    float customProgress = 0, fromProgress = -1, targetProgress = -1, time = -1;
};

/// A loading screen. It adds up the progress of several parts of work, becomes visible if they take a while, and closes when all are
/// complete.
///
///     const auto screen = LoadManager::I()->LoadSceneUI();
///     screen->Begin();                  // nothing completes before EndBegin
///     const auto work = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
///     screen->StartProgress();
///     work->SetCustomProgress(0, 55, 1);
///     ...
///     screen->EndBegin();
///
/// All widgets that are looked up by name below are optional in its template.
class LoadProgressUI : public View {
public:
    using ProgressType = LoadingProgressInfo::ProgressType;

    /// Adds a part of the work whose progress the screen shows.
    Ptr<LoadingProgressInfo> AddHandle(
        ProgressType type, LoadingProgressInfo::Call onUpdate = {}, LoadingProgressInfo::Call onCompleted = {}, float maxProgress = 1);
    /// Begins to show the progress. The screen becomes visible after `uiDelay` seconds, or at once. Returns false if it has already begun.
    bool StartProgress(float uiDelay = -1);
    bool StartProgress(
        std::function<void(Ref<LoadProgressUI>, float)> onUpdate, std::function<void(Ref<LoadProgressUI>)> onCompleted, float uiDelay);
    void Begin();
    /// Lets the progress end once all work is complete. If there is a `parent`, the screen becomes its child.
    void EndBegin(Ref<GameObject> parent = {});
    /// Closes the screen without calling `onCompleted`.
    void Cancel() { cancel = isInIEHandleProgress; }

    /// Returns the seconds since StartProgress, or 0 if the screen isn't in use.
    float ProgressTime() const;
    bool begin() const { return m_begin; }
    bool IsEnd() const { return endBegin; }

    /// Shows a progress from 0 to 1.
    virtual void SetCurrentProgress(float progress);
    /// Shows this loading picture until the screen is closed, instead of a random one. SetLoadInfo does the same for the tip.
    void SetIconImg(const std::string& url);
    void SetLoadInfo(const std::string& info);
    /// Shows the leaders of both sides, if the screen has places for them. `contest` is its `jump` in the table, such as "Ladder".
    virtual void ShowLeaders(std::string_view /*contest*/) { }
    /// Shows or hides the screen. A progress of -1 leaves the bar as it is.
    void SetActive(bool isActive, float progress = -1);
    void UnActive();

    static inline bool showLoad = true; // true: `hideLoadObjs` is shown; false: `hideLoadEffect` is shown instead
    static inline bool isFirstLoadFight = false; // whether the next use of the screen shows the tip for the first battle
    static inline int32_t RoleLv = 1;
    static inline std::vector<std::string> loadTip;

    float uiDelay = 0.5f;
    float timeForClosingUI = 0;
    std::function<void(Ref<LoadProgressUI>, float)> onUpdate;
    std::function<void(Ref<LoadProgressUI>)> onCompleted;
    std::function<void()> acSetIconText; // called after a random picture was chosen
    int32_t lastLvShow = 9; // players up to this level don't see the last of the pictures below
    std::vector<std::string> defaultImgUrl { "update1", "update2", "update3", "update4" };

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnDestroy() override;
    virtual Routine IEHandleProgress();
    /// Updates the progress for one frame. Returns true when all work is complete.
    bool Step();
    void Finish();
    void ProcessHideObject();
    /// Returns a widget of the template by its id, or null if there is none.
    template <class T>
    Ref<T> Part(std::string_view name)
    {
        for (const Ref<T>& each : object->FindAll<T>(Look::Everywhere))
            if (each->object->name == name)
                return each;
        return nullptr;
    }

    Ref<Bar> ImgProgress;
    Ref<Widget> RectProgressFollow, hideLoadEffect, hideLoadObjs;
    Ref<Label> txtPro, txtContent;
    Ref<Backdrop> showIcon;
    std::vector<Ptr<LoadingProgressInfo>> progressHandlesList;
    bool m_begin = false, endBegin = false, isInIEHandleProgress = false, cancel = false;
    double startProgressTime = 0;
    std::string imgUrl, loadInfo;

private:
    RoutineHandle progress_;
};

/// Returns the file for the name of a loading picture, such as "stage12". If neither the pack icon/loading nor the program has such a
/// picture, it returns one of the general ones.
std::string LoadingPicture(std::string_view url);
