#include "assets/update/updatapackageview.h"

#include "core/languagecoverdata.h"
#include "platform/device/device.h"
#include "platform/world.h"

DESCRIBE(UpdataPackageView, txtTitle, txtCont, btnClose, btnUpdata, isInFront, OnClickUpdata, OnClickClose)

void UpdataPackageView::SetData(Ptr<DownloadURLResponse> response)
{
    vo = std::move(response);
    UpdateUI();
}

void UpdataPackageView::UpdateUI()
{
    if (!vo)
        return;
    if (const auto front = world.FindTagged("CanvasFront"); isInFront && !oldParent && !front.empty()) {
        oldParent = transform->Parent();
        transform->Parent(front.front(), Placement::KeepLocal);
    }
    btnClose->text = LanguageCoverData::GetCover(208); // "Play anyway"
    btnUpdata->text = LanguageCoverData::GetCover(209); // "How to update"
    btnClose->Shown(vo->ignoreBtn == 1);
    txtTitle->text = Escaped(vo->title);
    txtCont->text = Escaped(vo->content);
}

void UpdataPackageView::OnClickUpdata()
{
    if (vo && vo->tipUp == 1 && !device::OpenAddress(vo->urlUp)) // 1 means that the program itself is too old
        spdlog::error("cannot open the page of the new version");
}

void UpdataPackageView::OnClickClose()
{
    const auto updater = update ? update : world.Find<AssetBundleUpdate>();
    if (updater && vo)
        updater->ResetInit(AssetBundleManager::ActiveVariants, vo->url);
    Shown(false);
    if (const auto home = std::exchange(oldParent, nullptr))
        transform->Parent(home, Placement::KeepLocal);
}
