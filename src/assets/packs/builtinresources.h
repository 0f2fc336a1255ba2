#pragma once

#include "assets/packs/builtin.h"

#include <functional>
#include <typeindex>

/// Loads resources that are part of the program by their path, and registers them. A caller that needs an object for longer passes a name
/// of its choice as `holder`. UnLoadAssetSafe keeps objects that still have other holders. An empty name is no holder.
///
///     LoadManager::LoadResourcesAsync<TextAsset>("Templets/Rules", [](Ptr<TextAsset> rules) { ... });
class BuiltInResources {
public:
    template <class T>
    static Ptr<T> LoadResources(std::string_view path)
    {
        return LoadResources<T>("", path);
    }
    template <class T>
    static Ptr<T> LoadResources(std::string_view holder, std::string_view path)
    {
        if (const Ptr<T> known = GetResources<T>(path, holder))
            return known;
        const Ptr<T> made = BuiltInPack().Load<T>(path.substr(path.rfind('/') + 1));
        if (made)
            Register(path, typeid(T), made, holder);
        return made;
    }

    /// Returns the registered object, or null.
    template <class T>
    static Ptr<T> GetResources(std::string_view path, std::string_view holder = "")
    {
        return std::static_pointer_cast<T>(FindRegistered(path, typeid(T), holder));
    }
    /// Returns whether there is a registered object with this path.
    template <class T>
    static bool IsExit(std::string_view path)
    {
        return bool(GetResources<T>(path));
    }

    /// Passes the object, or null, to `action`: at once if it is registered, otherwise in a later frame. Returns true in the latter case.
    /// After half a second, a loading screen is shown unless `isShowUI` is false.
    template <class T>
    static bool LoadResourcesAsync(std::string path, std::function<void(Ptr<T>)> action, std::string holder = "", bool isShowUI = true)
    {
        if (const Ptr<T> known = GetResources<T>(path, holder)) {
            action(known);
            return false;
        }
        LoadLater(
            [path = std::move(path), holder = std::move(holder), action = std::move(action)] { action(LoadResources<T>(holder, path)); },
            isShowUI);
        return true;
    }
    /// Loads several objects. `allCompleted` is called once, after the last of them.
    template <class T>
    static void LoadResourcesAsync(std::vector<std::string> paths, std::function<void(Ptr<T>)> action, std::function<void()> allCompleted,
        std::string holder = "", bool isShowUI = true)
    {
        const auto left = std::make_shared<size_t>(paths.size() + 1);
        const auto done = [left, allCompleted] {
            if (--*left == 0 && allCompleted)
                allCompleted();
        };
        for (std::string& path : paths)
            LoadResourcesAsync<T>(
                std::move(path),
                [action, done](Ptr<T> loaded) {
                    if (action)
                        action(std::move(loaded));
                    done();
                },
                holder, isShowUI);
        done();
    }

    // These functions remove objects from the register. An object exists as long as there is a pointer to it.
    static void UnloadAsset(const std::shared_ptr<void>& object)
    {
        if (object)
            Release(object.get(), {}, /*isSafe=*/false);
    }
    static void UnLoadAssetSafe(const std::shared_ptr<void>& object, std::string holder = "")
    {
        if (object)
            Release(object.get(), { std::move(holder) }, /*isSafe=*/true);
    }
    static void UnloadUnusedAssets() { Release(nullptr, {}, /*isSafe=*/false); }
    static void UnloadUnusedAssetsSafe(std::vector<std::string> holders = { "" }) { Release(nullptr, std::move(holders), /*isSafe=*/true); }

private:
    static void Register(std::string_view path, std::type_index type, std::shared_ptr<void> object, std::string_view holder);
    static std::shared_ptr<void> FindRegistered(std::string_view path, std::type_index type, std::string_view holder);
    static void LoadLater(std::function<void()> load, bool isShowUI);
    /// Removes a resource from the register, or all if `object` is null. With `isSafe`, those with other holders stay.
    static void Release(const void* object, std::vector<std::string> holders, bool isSafe);
};
