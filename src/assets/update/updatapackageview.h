#pragma once

#include "assets/update/assetbundleupdate.h"

#include "platform/ui/widgets.h"

/// Tells the player that the program is too old, and offers the new version. The version service decides whether the player may continue
/// with the old one.
class UpdataPackageView : public View {
public:
    void SetData(Ptr<DownloadURLResponse> response);
    void UpdateUI();
    /// Opens the page with the new version.
    void OnClickUpdata();
    /// Closes the window and continues with the update of the asset packs.
    void OnClickClose();

    /// The updater that continues; null for that of the start scene.
    Ref<AssetBundleUpdate> update;
    bool isInFront = false; // whether the window is moved in front of all screens while it is shown

private:
    Ptr<DownloadURLResponse> vo;
    Ref<GameObject> oldParent;
    Ref<Label> txtTitle, txtCont;
    Ref<Button> btnClose, btnUpdata;
};
