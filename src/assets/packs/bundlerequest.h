#pragma once

#include "platform/gameobject.h"

class AssetBundleUpdate;

/// One or several names of packs.
struct BundleNames : std::vector<std::string> {
    BundleNames() = default;
    BundleNames(const char* name)
        : vector { std::string(name) }
    {
    }
    BundleNames(std::string name)
        : vector { std::move(name) }
    {
    }
    BundleNames(std::string_view name)
        : vector { std::string(name) }
    {
    }
    BundleNames(std::initializer_list<std::string> names)
        : vector(names)
    {
    }
    BundleNames(std::vector<std::string> names)
        : vector(std::move(names))
    {
    }
};

/// A callback for a load. Its parameters are the updater, which is null if all packs were already in memory, and the names as they were
/// passed. A function without parameters can be used as well.
class OnBundles {
public:
    using Full = std::function<void(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names)>;

    OnBundles() = default;
    OnBundles(std::nullptr_t) { }
    template <std::invocable<Ref<AssetBundleUpdate>, const std::vector<std::string>&> F> OnBundles(F call)
        : call_(std::move(call))
    {
    }
    template <std::invocable F>
    OnBundles(F call)
        : call_([call = std::move(call)](Ref<AssetBundleUpdate>, const std::vector<std::string>&) mutable { call(); })
    {
    }

    explicit operator bool() const { return bool(call_); }
    void operator()(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names) const
    {
        if (call_)
            call_(update, names);
    }

private:
    Full call_;
};

/// All options for loading packs.
struct BundleRequest {
    BundleNames names;
    /// Whether the packs on which these depend are loaded as well.
    bool loadDependencies = true;
    std::string group;
    /// Asks the player before a download. If it is null, the updater asks.
    std::function<Routine(Ref<AssetBundleUpdate>)> onNetRequestDownload;
    std::function<void(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names, const std::string& key)> onDownloadCancle;
    /// Called in every frame during the load.
    OnBundles onUpdate;
    OnBundles onCompleted;
    /// Called instead of onCompleted if a pack couldn't be loaded. If there is only onCompleted, the request is repeated until it succeeds.
    std::function<void(const std::string& error)> onFailed;
    bool autoDestroy = true;
    bool runInBackground = false;
};

/// A running load; a routine can wait for it with `co_await`. It converts to false if all packs were already in memory.
class BundleLoad {
public:
    struct State {
        bool isDone = false;
        float progress = 0;
        std::string error;
        Ref<AssetBundleUpdate> update;
    };

    BundleLoad() = default;
    explicit BundleLoad(std::shared_ptr<State> state)
        : state_(std::move(state))
    {
    }

    explicit operator bool() const { return bool(state_); }
    bool IsDone() const { return !state_ || state_->isDone; }
    /// Returns the progress from 0 to 1.
    float Progress() const { return state_ ? state_->progress : 1; }
    /// Returns why the load has failed, or an empty text.
    std::string Error() const { return state_ ? state_->error : ""; }
    /// Returns the updater, or null after the load has ended.
    Ref<AssetBundleUpdate> Update() const { return IsDone() ? nullptr : state_->update; }

    auto operator co_await() const
    {
        return Until([*this] { return IsDone(); });
    }

private:
    std::shared_ptr<State> state_;
};
