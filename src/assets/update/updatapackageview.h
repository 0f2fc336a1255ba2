#pragma once

#include "assets/update/assetbundleupdate.h"

#include "platform/ui/widgets.h"

/// Tells the player that the program itself is too old, and leads to the new one. The version service may let him go on
/// with the old one.
class UpdataPackageView : public View {
public:
    void SetData(Ptr<DownloadURLResponse> response);
    void UpdateUI();
    /// Opens the store's page.
    void OnClickUpdata();
    /// Goes on with the update of the packs.
    void OnClickClose();

    /// The updater to go on with; none for that of the start scene.
    Ref<AssetBundleUpdate> update;
    bool isInFront = false; // lies over all screens while it is shown, wherever its template puts it

private:
    Ptr<DownloadURLResponse> vo;
    Ref<GameObject> oldParent;
    Ref<Label> txtTitle, txtCont;
    Ref<Button> btnClose, btnUpdata;
};
