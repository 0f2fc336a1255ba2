#include "assets/update/updatapackageview.h"

#include "data/tables/languagecoverdata.h"
#include "platform/device/device.h"

DESCRIBE(UpdataPackageView, txtTitle, txtCont, btnClose, btnUpdata, OnClickUpdata, OnClickClose)

void UpdataPackageView::SetData(Ptr<DownloadURLResponse> response)
{
    vo = std::move(response);
    UpdateUI();
}

void UpdataPackageView::UpdateUI()
{
    if (!vo)
        return;
    btnClose->text = LanguageCoverData::GetCover(95);
    btnUpdata->text = LanguageCoverData::GetCover(94);
    btnClose->Shown(vo->ignoreBtn == 1);
    txtTitle->text = Escaped(vo->title);
    txtCont->text = Escaped(vo->content);
}

/// The address comes from a server: nothing but a web page is opened.
void UpdataPackageView::OnClickUpdata()
{
    if (vo && vo->tipUp == 1 && !device::OpenAddress(vo->urlUp))
        spdlog::error("cannot open the page of the new version");
}

void UpdataPackageView::OnClickClose()
{
    const auto updater = update ? update : world.Find<AssetBundleUpdate>();
    if (updater && vo)
        updater->ResetInit(AssetBundleManager::ActiveVariants, vo->url);
    Shown(false);
}
