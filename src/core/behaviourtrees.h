#pragma once

#include "core/managers.h"

namespace M {

/// Creates behaviour trees in advance, so that a new wave of enemies doesn't delay its first frame. It creates one per frame until there
/// are enough of each kind, and continues whenever fighters have taken some.
class PreLoadAssetManager : public BaseISingleton<PreLoadAssetManager> {
public:
    static void CreatePreLoadAssetManager() { CreateInstance(true); }

    /// Returns whether there were enough trees of every kind at least once since the program started or was reset. Loading screens wait for
    /// that.
    bool isAILoad() const { return isLoaded_; }

private:
    void OnCreate() override;
    void OnFrame() override;
    void PreloadAI();
    void OnApplicationReset();

    static constexpr size_t limitAiMax = 5; // for each tree

    std::vector<std::string> names_;
    size_t next_ = 0; // index in names_
    // the value of TreePool::Taken when there were enough trees last; a change means that more are needed
    std::optional<uint32_t> fullAfter_;
    bool isLoaded_ = false;
};

}
