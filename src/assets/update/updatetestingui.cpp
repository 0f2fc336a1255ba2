#include "assets/update/updatetestingui.h"

#include "assets/update/assetbundleupdate.h"

#include "core/application.h"
#include "core/device/zephykutil.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "platform/device/device.h"
#include "platform/ui/templates.h"

#include <fmt/format.h>

DESCRIBE(UpdateTestingUI, showIcon, tip0, tip1, tip2, hideLoadEffect, hideLoadObjs, txtTitle, txtVersion, tip0Text, txtContent,
    downloadTipInfo, downloadTip1, downloadTip2, downloadInfo, downloadProgress, RectProgressFollow, btnYes, btnCancel, ClickYes,
    ClickCancel, showIconTime, isShowTip2)

namespace {

const bool isResetKnown = OnFreshStart([] {
    UpdateTestingUI::hideLoad = false;
    UpdateTestingUI::showLoad = true;
    UpdateTestingUI::instance = nullptr;
    UpdateTestingUI::isOnMobileData = [] { return device::Network() == "mobile"; };
    UpdateTestingUI::onShowHideChanged.Clear();
    UpdateTestingUI::OnClickYes = nullptr;
});

constexpr double largeFrom = 10; // megabytes

double Megabytes(int64_t bytes) { return double(bytes) / 1024 / 1024; }

/// Allows a download without a question, and opens the window that shows its progress.
Routine SayYes(Ref<AssetBundleUpdate> updater)
{
    if (!updater->testingNetAssetUI) {
        updater->downloadNetworkYes = true;
        updater->testingNetAssetUI = UpdateTestingUI::CreateTestingNetAssetUI();
    }
    if (updater->testingNetAssetUI)
        co_await updater->testingNetAssetUI->WaitClick(updater);
}

}

Ref<UpdateTestingUI> UpdateTestingUI::CreateTestingNetAssetUI()
{
    const auto canvas = TheWorld().FindTagged("CanvasFront");
    return canvas.empty() ? nullptr : templates.Make("UpdateTestingNetAssetUI", TheWorld(), canvas.front())->Find<UpdateTestingUI>();
}

/// Returns a callback that allows a download without asking, or null if `downloadYes` is false.
std::function<Routine(Ref<AssetBundleUpdate>)> UpdateTestingUI::CreateYesDownloadRequestUI(bool downloadYes)
{
    return downloadYes ? SayYes : std::function<Routine(Ref<AssetBundleUpdate>)>();
}

bool UpdateTestingUI::IsLarge(int64_t bytes) { return Megabytes(bytes) > largeFrom; }

void UpdateTestingUI::OnCreate()
{
    instance = *this;
    const auto data = GlobalData::I();
    txtTitle->text = data->productName;
    txtVersion->text
        = fmt::format("{}{}({})", LanguageCoverData::GetCover(47), ZephykUtil::GetVersionCode(), data->channelID()); // "Version "
    btnYes->text = LanguageCoverData::GetCover(94); // "OK"
    btnCancel->text = LanguageCoverData::GetCover(95); // "Back"
    static Random looks { std::random_device()() }; // separate from the world's random numbers, since no rule of the game depends on it
    showIcon->src = imgUrl[looks.Below(imgUrl.size())];
    showIconTime();
    Repeat(1, 1, "showIconTime");
}

/// Called every second. The first picture is shown for 9 seconds, the others for 5.
void UpdateTestingUI::showIconTime()
{
    if (--curShowTime > 0)
        return;
    curShowTime = 5;
    curShowIconIndex = (curShowIconIndex + 1) % imgUrl.size();
    showIcon->src = imgUrl[curShowIconIndex];
}

/// Shows one of the window's two decorations, which `showLoad` selects, or none if `hideLoad` is set.
void UpdateTestingUI::ProcessHideObject()
{
    hideLoadEffect->Shown(!hideLoad && !showLoad);
    hideLoadObjs->Shown(!hideLoad && showLoad);
}

/// Shows a part of the window, and reports that if it was hidden.
void UpdateTestingUI::Appear(const Ref<Widget>& part)
{
    if (!part->object->Active())
        onShowHideChanged();
    part->Shown(true);
}

void UpdateTestingUI::ClickYes()
{
    owner->downloadNetworkYes = isClick = true;
    OnClickYes();
}

void UpdateTestingUI::ClickCancel()
{
    owner->downloadNetworkYes = false;
    isClick = true;
    Application::Quit(); // the game can't run without its packs
}

void UpdateTestingUI::HideUI() { Shown(false); }

Routine UpdateTestingUI::WaitClick(Ref<AssetBundleUpdate> updater)
{
    owner = updater;
    Shown(true);
    tip0->Shown(false);
    tip2->Shown(false);
    if (!isOnMobileData() || !IsLarge(updater->newDownloadFromNetworkSize))
        updater->downloadNetworkYes = true;
    if (!updater->downloadNetworkYes) {
        Appear(tip1);
        downloadTipInfo->text = LanguageCoverData::GetCover(144, { Megabytes(updater->newDownloadFromNetworkSize) }); // "Download…"
        while (!isClick)
            co_await EndOfFrame();
    }
    tip1->Shown(false);
    if (!updater->downloadNetworkYes)
        object->Destroy();
    else if (isShowTip2)
        Appear(tip2);
}

Routine UpdateTestingUI::DownloadNetAsset(Ref<AssetBundleUpdate> updater)
{
    owner = updater;
    downloadTip1->text = LanguageCoverData::GetCover(175); // "Wi-Fi is recommended."
    downloadTip2->text = "";
    tip1->Shown(false);
    Appear(tip0);
    tip2->Shown(isShowTip2);
    do {
        ProcessHideObject();
        ShowProgress(*updater);
        co_await EndOfFrame();
    } while (Alive() && updater && updater->isInNetDoloading);
}

/// Shows how much has been downloaded.
void UpdateTestingUI::ShowProgress(const AssetBundleUpdate& updater)
{
    // -1: no total was set from outside, so that of the download is shown
    const bool hasTotals = totalDownloadSize >= 0;
    const double current = double(updater.currentNetDownloadSize + (hasTotals ? currentDownloadSize : 0));
    const double total = double(hasTotals ? totalDownloadSize : updater.totalNetDownloadSize);
    const double share = total > 0 ? std::clamp(current / total, 0., 1.) : 0;
    const bool isChinese = GlobalData::I()->LanguageCode().starts_with("zh");
    // "Downloading"
    downloadInfo->text = fmt::format("{}{}{:.2f}% ({:.0f}K/{:.0f}K)", LanguageCoverData::GetCover(153), isChinese ? "：" : ": ",
        std::floor(share * 10000) / 100, current / 1024, total / 1024);
    tip0Text->text = fmt::format("{:.2f}%", updater.netProgress * 100);
    txtContent->text = updater.totalNetDownloadSize == 0
        ? ""
        : fmt::format("{}\n{:.2f}M/{:.2f}M", LanguageCoverData::GetCover(118), Megabytes(updater.currentNetDownloadSize), // "Downloading"
              Megabytes(updater.totalNetDownloadSize));
    downloadProgress->value = updater.netProgress;
    RectProgressFollow->shift.x = downloadProgress->Place().w * updater.netProgress;
}
