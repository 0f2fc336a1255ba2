#pragma once

#include "assets/packs/assetbundletrack.h"
#include "assets/loading/sceneload.h"

class LoadProgressUI;

/// One piece of work that a loading screen follows.
struct LoadingProgressInfo {
    enum class ProgressType : int32_t { None = -1, Level, Resources, Custom };
    using Call = std::function<void(Ref<LoadProgressUI>, Ptr<LoadingProgressInfo>)>;

    /// 0 to 1, or to `maxProgress` for a custom one.
    float CurrentProcress() const;
    float CustomProgress() const { return customProgress; }
    /// Never goes back. With a `to` above 0 it climbs there by itself within `time` seconds; a value beyond that goal
    /// ends the climb. The usual way: (0, 55, 1) at the start, (100, -1, -1) at the end.
    void SetCustomProgress(float value, float to = -1, float time = -1);
    /// Advances the progress by a frame.
    static void Update(const Ptr<LoadingProgressInfo>& info, LoadProgressUI& screen);

    ProgressType Type = ProgressType::Custom;
    float maxProgress = 1; // of a custom one: when it is complete, and what it weighs
    SceneLoad levelAsync;
    BundleLoad resourcesRequest;
    Call onUpdate, onCompleted;
    bool isDone = false;

private:
    float customProgress = 0, fromProgress = -1, targetProgress = -1, time = -1;
};

/// A loading screen: it sums up what it follows, shows itself when that takes a while, and goes when all is done.
///
///     const auto screen = LoadManager::I()->LoadSceneUI();
///     screen->Begin();                                  // nothing completes before EndBegin
///     const auto work = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
///     screen->StartProgress();
///     work->SetCustomProgress(0, 55, 1);
///     ...
///     screen->EndBegin();
///
/// Its template may leave out any of the parts that are looked up by name below.
class LoadProgressUI : public View {
public:
    using ProgressType = LoadingProgressInfo::ProgressType;

    Ptr<LoadingProgressInfo> AddHandle(
        ProgressType type, LoadingProgressInfo::Call onUpdate = {}, LoadingProgressInfo::Call onCompleted = {}, float maxProgress = 1);
    /// Shows itself after `uiDelay` seconds, or at once. False when it runs already.
    bool StartProgress(float uiDelay = -1);
    bool StartProgress(
        std::function<void(Ref<LoadProgressUI>, float)> onUpdate, std::function<void(Ref<LoadProgressUI>)> onCompleted, float uiDelay);
    void Begin();
    void EndBegin(Ref<GameObject> parent = {});
    /// Ends it without completing.
    void Cancel() { cancel = isInIEHandleProgress; }

    /// Seconds since it began.
    float ProgressTime() const;
    bool begin() const { return m_begin; }
    bool IsEnd() const { return endBegin; }

    virtual void SetCurrentProgress(float progress);
    /// Shows the loading picture of a stage, by its name, until the screen is hidden. SetLoadInfo does the same for a tip.
    void SetIconImg(const std::string& url);
    void SetLoadInfo(const std::string& info);
    void SetActive(bool isActive, float progress = -1);
    void UnActive();

    static inline bool showLoad = true; // the decorations
    static inline bool isFirstLoadFight = false; // the next showing has the first battle's tip
    static inline int32_t RoleLv = 1;
    static inline std::vector<std::string> loadTip;

    float uiDelay = 0.5f;
    float timeForClosingUI = 0;
    std::function<void(Ref<LoadProgressUI>, float)> onUpdate;
    std::function<void(Ref<LoadProgressUI>)> onCompleted;
    std::function<void()> acSetIconText; // a picture was chosen
    int32_t lastLvShow = 9; // the last picture is for players beyond this level
    std::vector<std::string> defaultImgUrl { "update1", "update2", "update3", "update4" };

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnDestroy() override;
    virtual Routine IEHandleProgress();
    /// One frame of all work; true when it is complete.
    bool Step();
    void Finish();
    void ProcessHideObject();
    /// A part of the template by its id; null when the template leaves it out.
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

/// Loading pictures go by names such as "stage12": a file in the pack icon/loading, or a painted one. One that nobody
/// has made is one of those there are.
std::string LoadingPicture(std::string_view url);
