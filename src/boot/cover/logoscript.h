#pragma once

#include "platform/component.h"
#include "platform/signal.h"

class AssetBundleUpdate;
struct DownloadURLResponse;

/// Brings the assets up to date on the start scene: decides what is needed before the login, asks before a large
/// download over a phone's own connection, tells of errors and tries again, and loads what everything else builds on.
class LogoScript : public Component {
public:
    static Ref<LogoScript> instance();
    /// A download of the start scene has ended. Listeners fall away with their objects.
    static Signal<>& OnDownloadCompleted();

    /// Advances the update by a frame. With `showError`, the player is told of errors.
    void DoUpdate(bool showError);
    void ReConnect();
    /// Asks whether to try again; no ends the program.
    void ShowReConnectAnswer(const std::string& content);

    /// Everything the login needs is loaded.
    bool isOK = false;
    Ref<AssetBundleUpdate> updateTesting;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnAfterFrame() override;
    void OnDestroy() override;

    // For buttons and animations of the scene.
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
    std::vector<std::string> reques;
    bool checkUpdate = false, showConnectionTip = false;
    Ptr<DownloadURLResponse> shownVersion_; // the player has seen that the program is too old
    float currentShowTipTime = 0;
};
