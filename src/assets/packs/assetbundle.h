#pragma once

#include "assets/packs/asset.h"
#include "assets/packs/packfile.h"

#include <map>
#include <typeindex>

/// A loaded asset pack. Its assets are created when they are first needed, and kept until the pack is unloaded.
class AssetBundle {
public:
    /// Also registers the templates and content texts in the pack. A mistake in these texts throws, or is stored in `mistake` if that isn't
    /// null. Then everything else in the pack can be used.
    AssetBundle(std::string name, std::shared_ptr<const PackFile> file, std::string* mistake = nullptr);
    /// Assets to which there are still pointers aren't destroyed. Survivor finds them until the last pointer is gone.
    ~AssetBundle();
    AssetBundle(const AssetBundle&) = delete;
    template <class T>
    static Ptr<T> Survivor(std::string_view pack, std::string_view asset)
    {
        return std::static_pointer_cast<T>(FindSurvivor(pack, asset, typeid(T)));
    }

    /// Returns an asset by its name, ignoring case. Null if the pack has none, or if it isn't a T.
    template <class T>
    Ptr<T> Load(std::string_view name)
    {
        if constexpr (std::derived_from<T, Asset>)
            return std::static_pointer_cast<T>(LoadAsset(name, typeid(T)));
        else
            return std::static_pointer_cast<T>(
                LoadRecord(name, typeid(T), []() -> std::shared_ptr<void> { return std::make_shared<T>(); }));
    }
    template <class T>
    std::vector<Ptr<T>> LoadAll()
    {
        std::vector<Ptr<T>> all;
        for (const StoredAsset& stored : file_->Assets())
            if (Ptr<T> made = Load<T>(stored.name))
                all.push_back(std::move(made));
        return all;
    }

    /// Returns an asset whose class is only known at run time, or null. In packs that provide everything, pictures and sounds without a
    /// file are generated from their names.
    std::shared_ptr<Asset> LoadAsset(std::string_view asset, const std::type_info& type);

    /// Frees assets to which nobody else has a pointer.
    void Sweep();

    const std::string name;

private:
    static std::shared_ptr<void> FindSurvivor(std::string_view pack, std::string_view asset, const std::type_info& type);
    using Making = std::shared_ptr<void> (*)();

    std::shared_ptr<void> LoadRecord(std::string_view record, const std::type_info& type, Making make);

    std::shared_ptr<const PackFile> file_;
    std::map<std::pair<const StoredAsset*, std::type_index>, std::shared_ptr<void>> held_;
    /// Pictures and sounds that have no file, because the program generates them from their names.
    std::map<std::pair<std::string, AssetKind>, std::shared_ptr<Asset>> made_;
};

/// The result of an asynchronous request for an asset. It is always complete, since only loading the pack takes time.
template <class T>
struct AssetBundleRequest {
    Ptr<T> asset;

    explicit operator bool() const { return bool(asset); }
    bool isDone() const { return true; }
    float progress() const { return 1; }
    auto operator co_await() const { return NextFrame(); }
};
