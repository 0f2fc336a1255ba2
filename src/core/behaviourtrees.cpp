#include "core/behaviourtrees.h"

#include "core/constutility.h"
#include "core/messagebus.h"
#include "platform/behaviour/tree.h"

DESCRIBE(M::PreLoadAssetManager)

namespace M {

namespace {
const bool registered = BeforeFirstScene(PreLoadAssetManager::CreatePreLoadAssetManager);
}

void PreLoadAssetManager::OnCreate()
{
    if (!CheckInstance())
        return;
    MessageBus::AddListener(ConstUtility::MESSAGEPRELOADAI, *this, &PreLoadAssetManager::PreloadAI);
    MessageBus::AddListener(ConstUtility::MESSAGEAPPLICATIONRESET, *this, &PreLoadAssetManager::OnApplicationReset);
    PreloadAI();
}

/// Restarts the list of behaviour trees, because an update of the asset packs may have changed it.
void PreLoadAssetManager::PreloadAI()
{
    names_ = task::trees.Names();
    next_ = 0;
    fullAfter_.reset();
}

/// Deletes the trees that were created in advance, and begins again.
void PreLoadAssetManager::OnApplicationReset()
{
    world.Get<task::TreePool>().Clear();
    isLoaded_ = false;
    PreloadAI();
}

/// Creates one tree. If that fails, it is logged once and the tree is removed from the list, as loading screens wait until all are done.
void PreLoadAssetManager::OnFrame()
{
    task::TreePool& pool = world.Get<task::TreePool>();
    if (fullAfter_ == pool.Taken())
        return;
    for (size_t looked = 0; looked < names_.size(); ++looked) {
        const std::string& name = names_[next_];
        try {
            if (task::trees.Has(name) && pool.Fill(name, limitAiMax))
                return;
        } catch (...) {
            names_.erase(names_.begin() + ptrdiff_t(next_));
            next_ = 0;
            throw;
        }
        next_ = (next_ + 1) % names_.size();
    }
    isLoaded_ = true;
    fullAfter_ = pool.Taken();
}

}
