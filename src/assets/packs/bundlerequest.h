#pragma once

#include "platform/gameobject.h"

class AssetBundleUpdate;

/// One name or several.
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

/// Gets the updater, or none when nothing had to be fetched or loaded, and the names as they were given. A function
/// without parameters will do as well.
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

/// All that can be said of a load.
struct BundleRequest {
    BundleNames names;
    /// With the packs that these need.
    bool loadDependencies = true;
    std::string group;
    /// Asks the player before a download; none: the update's own question.
    std::function<Routine(Ref<AssetBundleUpdate>)> onNetRequestDownload;
    std::function<void(Ref<AssetBundleUpdate> update, const std::vector<std::string>& names, const std::string& key)> onDownloadCancle;
    /// Every frame while it loads.
    OnBundles onUpdate;
    OnBundles onCompleted;
    /// A pack could not be had; onCompleted never comes then. A request with onCompleted and without this is tried until it succeeds.
    std::function<void(const std::string& error)> onFailed;
    bool autoDestroy = true;
    bool runInBackground = false;
};

/// A load under way; a routine may wait for it. Reads as false when everything was there already.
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
    /// 0 to 1.
    float Progress() const { return state_ ? state_->progress : 1; }
    /// Nothing, or why it ended without the packs.
    std::string Error() const { return state_ ? state_->error : ""; }
    /// Valid for as long as the load is under way.
    Ref<AssetBundleUpdate> Update() const { return IsDone() ? nullptr : state_->update; }

    auto operator co_await() const
    {
        return Until([*this] { return IsDone(); });
    }

private:
    std::shared_ptr<State> state_;
};
