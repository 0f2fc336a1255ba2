#pragma once

#include "core/action.h"
#include "platform/ui/widgets.h"

class AssetBundleUpdate;

/// The download window: asks before a large download over a phone's own connection, then shows how far it is.
class UpdateTestingUI : public View {
public:
    /// Null where there is no interface. Downloads and the first update look the same.
    static Ref<UpdateTestingUI> CreateTestingNetAssetUI();
    static Ref<UpdateTestingUI> CreateTestingStreamingAssetUI() { return CreateTestingNetAssetUI(); }
    /// Returns a callback for AssetBundleUpdate::OnNetRequestDownloadwork that allows the download without asking, or none if `downloadYes`
    /// is false.
    static std::function<Routine(Ref<AssetBundleUpdate>)> CreateYesDownloadRequestUI(bool downloadYes);

    /// Returns whether a download takes long enough for this window, and costs enough for a question.
    static bool IsLarge(int64_t bytes);

    /// Asks, and sets the updater's downloadNetworkYes.
    Routine WaitClick(Ref<AssetBundleUpdate> updater);
    /// Shows the download until it ends.
    Routine DownloadNetAsset(Ref<AssetBundleUpdate> updater);
    void HideUI();

    void ClickYes();
    void ClickCancel();

    static inline bool hideLoad = false; // shows neither the effect nor the other decoration
    static inline bool showLoad = true;
    static inline Ref<UpdateTestingUI> instance;
    /// Whether a download costs the player money; tests say so themselves.
    static inline std::function<bool()> isOnMobileData;
    /// A part of the window has appeared.
    static inline Event<> onShowHideChanged;
    static inline Action<> OnClickYes;

    /// A caller's own totals, in bytes; less than 0 for those of the download.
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
    Ref<Widget> tip0, tip1, tip2; // progress, question, hints
    Ref<Widget> hideLoadEffect, hideLoadObjs;
    Ref<Label> txtTitle, txtVersion, tip0Text, txtContent, downloadTipInfo, downloadTip1, downloadTip2, downloadInfo;
    Ref<Bar> downloadProgress;
    Ref<Widget> RectProgressFollow;
    Ref<Button> btnYes, btnCancel;
};
