#pragma once

#include "platform/component.h"

struct LoadingProgressInfo;

/// A scene to load. `bundle` means that it has its own pack, named "town/" and the scene's name. `progress` is its share of the loading
/// bar's 100 points.
struct UISceneLoadConfig {
    std::string scene;
    bool bundle = true;
    float progress = 100;
};

/// Changes the main scene behind the loading screen. It loads all packs first and then the scenes: the first one replaces the old scenes,
/// and the others are added. At the end, it releases the packs of the old scene. Each change has its own object, which is then destroyed. A
/// later change replaces one that hasn't loaded its scenes yet.
class UISceneLoader : public Component {
public:
    using Done = std::function<void(Ref<UISceneLoader> loader)>;

    /// `onComplete` is called when the scenes are loaded, while the loading screen is still visible. If the first scene can't be loaded,
    /// the old one stays, and the player can try again.
    static void Create(std::vector<UISceneLoadConfig> scenes, Done onComplete = {}, std::string uiViewName = "");
    /// Loads a scene together with the main screen.
    static void CreateWithMain(const std::string& scene, Done onComplete = {}, std::string uiViewName = "", float weight = 40);
    /// Releases the packs of the current main scene. Battles call it when they replace that scene.
    static void UnloadAssetBundleGroup(bool unloadAll, bool unloadResources);

    /// Keeps the loading screen open as long as it is true. `onComplete` can set it in order to prepare more.
    bool onCompleteWait = false;

private:
    void OnStart() override;
    Routine Load();
    void AddGuideGroups();
    Routine LoadPacks(Ptr<std::string> error);
    Routine LoadScenes(Ptr<std::string> error);
    bool IsReplaced() const;
    void GiveWay();
    void Offer(const std::string& error);
    std::vector<std::string> Packs() const;
    float PackSpan() const;
    void Progress(float value, float to = 0);
    void End();

    std::vector<UISceneLoadConfig> scenes;
    Done onComplete;
    std::string uiViewName;
    std::vector<std::string> sceneGroup;
    Ptr<LoadingProgressInfo> bar_;

    static std::vector<std::string> currentSceneGroup;
};
