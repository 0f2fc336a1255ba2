#pragma once

#include "platform/component.h"

struct LoadingProgressInfo;

/// One scene to load. `bundle`: it comes from its own pack, "town/" and its name. `progress` is its share of the loading
/// bar's 100 points.
struct UISceneLoadConfig {
    std::string scene;
    bool bundle = true;
    float progress = 100;
};

/// Changes the main scene behind the loading screen: first all packs, then the scenes, the first in place of the old
/// ones and the others beside it. What belonged to the old scene is released at the end. Each change has a loader of its
/// own, which goes when it is done.
class UISceneLoader : public Component {
public:
    using Done = std::function<void(Ref<UISceneLoader> loader)>;

    /// `onComplete` runs when the scenes are in, behind the loading screen. If the first scene can't be had, the old one
    /// stays and the player may try again.
    static void Create(std::vector<UISceneLoadConfig> scenes, Done onComplete = {}, std::string uiViewName = "");
    /// Loads a scene together with the main screen.
    static void CreateWithMain(const std::string& scene, Done onComplete = {}, std::string uiViewName = "", float weight = 40);
    /// Releases what belongs to the present main scene. Battles do it when they take its place.
    static void UnloadAssetBundleGroup(bool unloadAll, bool unloadResources);

    /// While it is set, the loading screen stays: a completion sets it to prepare more.
    bool onCompleteWait = false;

private:
    void OnStart() override;
    Routine Load();
    void AddGuideGroups();
    Routine LoadPacks(Ptr<std::string> error);
    Routine LoadScenes(Ptr<std::string> error);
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
