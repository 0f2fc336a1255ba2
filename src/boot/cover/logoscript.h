#pragma once

#include "platform/component.h"
#include "platform/signal.h"

class AssetBundleUpdate;
struct DownloadURLResponse;

/// Updates the assets in the start scene. It selects the packs that are needed before the login, asks the player before a large download
/// over mobile data, shows errors, tries again, and loads what all other parts need.
class LogoScript : public Component {
public:
    static Ref<LogoScript> instance();
    /// Sent when a download of the start scene has ended. Listeners are removed automatically when their objects are deleted.
    static Signal<>& OnDownloadCompleted();

    /// Continues the update for one frame. With `showError`, errors are shown to the player.
    void DoUpdate(bool showError);
    /// Restarts the update after an error.
    void ReConnect();
    /// Asks the player whether to try again. If not, the program ends.
    void ShowReConnectAnswer(const std::string& content);

    /// Whether everything that the login needs is loaded.
    bool isOK = false;
    Ref<AssetBundleUpdate> updateTesting;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnAfterFrame() override;
    void OnDestroy() override;

    // Functions for buttons and animations of the scene.
    void NewUserLoad();
    void downLoad();
    void dontDownLoad();

    void BuildList();
    bool AsksFirst() const;
    void EndAssetUpdateCheck();
    void ShowError();
    void Downloaded(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names, const std::string& key);
    void TryDownloadError(Ref<AssetBundleUpdate> update);
    void Cancelled(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names, const std::string& key);
    void BeginServices();
    void LoadBaseGroups();
    void OpenTables();
    void ShowConnectionTip(int32_t text);
    void HideConnectionTip();

    std::string updateTestingKey, Error;
    std::vector<std::string> reques; // the packs that the login needs
    bool checkUpdate = false, showConnectionTip = false;
    Ptr<DownloadURLResponse> shownVersion_; // the answer of the version service for which the player was told that the program is too old
    float currentShowTipTime = 0;
};
