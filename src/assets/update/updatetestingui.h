#pragma once

#include "core/action.h"
#include "platform/ui/widgets.h"

class AssetBundleUpdate;

/// The window for downloads. It asks the player before a large download over a mobile connection, and then shows the progress.
class UpdateTestingUI : public View {
public:
    /// Creates the window, or returns null without a user interface. The second function is another name for the first.
    static Ref<UpdateTestingUI> CreateTestingNetAssetUI();
    static Ref<UpdateTestingUI> CreateTestingStreamingAssetUI() { return CreateTestingNetAssetUI(); }
    /// Returns a callback for AssetBundleUpdate::OnNetRequestDownloadwork that allows the download without asking, or null if `downloadYes`
    /// is false.
    static std::function<Routine(Ref<AssetBundleUpdate>)> CreateYesDownloadRequestUI(bool downloadYes);

    /// Returns whether a download is so large that this window is shown, and the player is asked on a mobile connection.
    static bool IsLarge(int64_t bytes);

    /// Asks the player whether to download now, but only for large downloads over mobile data. Sets the updater's downloadNetworkYes.
    Routine WaitClick(Ref<AssetBundleUpdate> updater);
    /// Shows the progress until the download ends.
    Routine DownloadNetAsset(Ref<AssetBundleUpdate> updater);
    void HideUI();

    void ClickYes();
    /// Called when the player refuses a large download. The program ends then.
    void ClickCancel();

    static inline bool hideLoad = false; // whether the effect and the other decoration are hidden
    static inline bool showLoad = true;
    static inline Ref<UpdateTestingUI> instance;
    /// Returns whether the device uses mobile data, which can cost money. Tests replace this function.
    static inline std::function<bool()> isOnMobileData;
    /// Sent when a part of the window becomes visible.
    static inline Event<> onShowHideChanged;
    static inline Action<> OnClickYes;

    /// Sizes in bytes to show instead of those of the download; below 0, the latter are shown.
    int64_t totalDownloadSize = -1, currentDownloadSize = 0;
    bool isShowTip2 = true;

private:
    void OnCreate() override;
    void OnEnable() override { ProcessHideObject(); }
    void showIconTime();
    void ProcessHideObject();
    void Appear(const Ref<Widget>& part);
    void ShowProgress(const AssetBundleUpdate& updater);

    Ref<AssetBundleUpdate> owner;
    bool isClick = false;
    std::vector<std::string> imgUrl { "update1", "update2", "update3", "update4" };
    size_t curShowIconIndex = 0;
    int32_t curShowTime = 10;

    Ref<Backdrop> showIcon;
    Ref<Widget> tip0, tip1, tip2; // parts of the window with the progress, the question and the hints
    Ref<Widget> hideLoadEffect, hideLoadObjs;
    Ref<Label> txtTitle, txtVersion, tip0Text, txtContent, downloadTipInfo, downloadTip1, downloadTip2, downloadInfo;
    Ref<Bar> downloadProgress;
    Ref<Widget> RectProgressFollow;
    Ref<Button> btnYes, btnCancel;
};
