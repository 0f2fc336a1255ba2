#pragma once

#include "assets/packs/asset.h"
#include "assets/packs/packfile.h"

#include <map>
#include <typeindex>

/// A loaded asset pack. Its assets are made when they are first asked for, and kept until the pack is let go.
class AssetBundle {
public:
    /// Also tells the game's registries what the pack brings: templates and content texts.
    AssetBundle(std::string name, std::shared_ptr<const PackFile> file);
    /// Assets that somebody still holds live on, and are found by name until they die.
    ~AssetBundle();
    AssetBundle(const AssetBundle&) = delete;
    template <class T>
    static Ptr<T> Survivor(std::string_view pack, std::string_view asset)
    {
        return std::static_pointer_cast<T>(FindSurvivor(pack, asset, typeid(T)));
    }

    /// Null when the pack has no such asset, or it is no T. Upper and lower case are the same.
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

    /// Returns an asset whose class is only known at run time, or null.
    std::shared_ptr<Asset> LoadAsset(std::string_view asset, const std::type_info& type);

    /// Lets go of assets that nobody else holds.
    void Sweep();

    const std::string name;

private:
    static std::shared_ptr<void> FindSurvivor(std::string_view pack, std::string_view asset, const std::type_info& type);
    using Making = std::shared_ptr<void> (*)();

    std::shared_ptr<void> LoadRecord(std::string_view record, const std::type_info& type, Making make);

    std::shared_ptr<const PackFile> file_;
    std::map<std::pair<const StoredAsset*, std::type_index>, std::shared_ptr<void>> held_;
    /// Pictures and sounds without a file; the program makes them from their names.
    std::map<std::pair<std::string, AssetKind>, std::shared_ptr<Asset>> made_;
};

/// An asset to wait for. It is there at once: what takes long is loading its pack.
template <class T>
struct AssetBundleRequest {
    Ptr<T> asset;

    explicit operator bool() const { return bool(asset); }
    bool isDone() const { return true; }
    float progress() const { return 1; }
    auto operator co_await() const { return NextFrame(); }
};
