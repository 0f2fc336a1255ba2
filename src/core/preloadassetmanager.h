#pragma once

#include "core/managers.h"

namespace M {

/// Creates behaviour trees in advance, so that a new wave of enemies doesn't delay its first frame. It creates one per frame until there
/// are enough of each kind, and continues whenever fighters have taken some.
class PreLoadAssetManager : public BaseISingleton<PreLoadAssetManager> {
public:
    static void CreatePreLoadAssetManager() { CreateInstance(true); }

    /// Whether there was a full pool since the program started or was reset. Loading screens wait for that.
    bool isAILoad() const { return isLoaded_; }

private:
    void OnCreate() override;
    void OnFrame() override;
    void PreloadAI();
    void OnApplicationReset();

    static constexpr size_t limitAiMax = 5; // of each tree

    std::vector<std::string> names_;
    size_t next_ = 0; // of the names
    std::optional<uint32_t> fullAfter_; // the value of TreePool::Taken when the pool was last full
    bool isLoaded_ = false;
};

}
