#pragma once

#include "assets/update/assetbundleupdate.h"

#include "platform/ui/widgets.h"

/// Tells the player that the program itself is too old, and leads to the new one. The version service may let him go on
/// with the old one.
class UpdataPackageView : public View {
public:
    void SetData(Ptr<DownloadURLResponse> response);
    virtual void UpdateUI();
    /// Opens the store's page.
    void OnClickUpdata();
    /// Goes on with the update of the packs.
    virtual void OnClickClose();

    /// The updater to go on with; none for that of the start scene.
    Ref<AssetBundleUpdate> update;

protected:
    Ptr<DownloadURLResponse> vo;

private:
    Ref<Label> txtTitle, txtCont;
    Ref<Button> btnClose, btnUpdata;
};

/// The same as a part of any screen: while it is shown, it lies in front of everything.
class UpdataPackageUI : public UpdataPackageView {
public:
    void UpdateUI() override;
    void OnClickClose() override;

private:
    Ref<GameObject> oldParent;
};
