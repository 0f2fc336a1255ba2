#pragma once

#include "assets/update/assetbundleupdate.h"
#include "assets/packs/bundlecache.h"
#include "assets/loading/loadmanager.h"
#include "assets/packs/programfiles.h"
#include "assets/packs/sourcepacks.h"
#include "core/globaldata.h"
#include "platform/store/folder.h"
#include "testing/client.h"
#include "tools/pack/builder.h"

#include <gtest/gtest.h>

#include <fstream>

using Names = std::vector<std::string>;

/// Builds a few small packs for the local servers. Each `Start` is a start of the program on the same device, so it finds the packs that
/// earlier ones have downloaded.
struct Update : testing::Test {
    struct Start {
        explicit Start(const std::filesystem::path& folder)
            : Start(folder, { .servers = { .content = folder / "out/AssetBundles" }, .folder = folder / "device", .isBare = true })
        {
        }
        Start(const std::filesystem::path& folder, const Client::Settings& settings)
            : client(settings)
        {
            client.world.Get<ProgramFiles>().folder = folder / "out/app";
            GlobalData::I()->requestDownloadURL = client.servers.web.Address() + "/version";
        }
        AssetBundleUpdate& Updater()
        {
            if (!updater)
                updater = AssetBundleUpdate::CreateUpdate(true);
            return *updater;
        }
        /// Requests the versions of all packs. Returns the error, or an empty text.
        std::string Init()
        {
            Updater();
            client.PassUntil([&] { return AssetBundleUpdate::IsInitialize || !updater->Error().empty(); });
            return updater->Error();
        }
        /// Downloads these packs. Returns whether that succeeded.
        bool Load(Names names)
        {
            bool isLoaded = false;
            const std::string key = AssetBundleUpdate::GetNewRequestGuid();
            Updater().OnDownloadCompleted.Add([&](Ref<AssetBundleUpdate>, const Names&, const std::string&) { isLoaded = true; });
            Updater().LoadAssets(std::move(names), true, key);
            client.PassUntil([&] { return isLoaded || updater->GetRequest(key).empty(); });
            return isLoaded;
        }
        /// Requests the versions and creates the LoadManager, through which the game loads packs.
        void Enter()
        {
            EXPECT_EQ(Init(), "");
            LoadManager::IsLoadLoadManagerAsset(true);
            LoadManager::CreateInstance(true);
        }
        http::Server& Web() { return client.servers.web; }

        Client client;
        Ref<AssetBundleUpdate> updater;
    };

    Update()
    {
        std::filesystem::remove_all(folder);
        spdlog::set_level(spdlog::level::off); // most of these tests cause errors, which would fill the log
        onFailure = [this](const Failure& failure) { failures.push_back(failure.operation + ": " + failure.cause); };
        Write("content/packs.txt",
            "pack town/a lists=0 needs=common/b\npack common/b\npack icon/c any=true lists=sprites\npack shop/d lists=install,0\n");
        Write("content/town/a/sign.json", "welcome");
        Write("content/common/b/rules.json", std::string(300'000, 'r'));
        Write("content/shop/d/price.json", "12");
        Build();
    }
    ~Update() override
    {
        onFailure = nullptr;
        spdlog::set_level(spdlog::level::info);
        EXPECT_EQ(failures, Names());
        std::filesystem::remove_all(folder);
    }

    void Write(const std::string& file, std::string_view text) const
    {
        std::filesystem::create_directories((folder / "src" / file).parent_path());
        std::ofstream(folder / "src" / file) << text;
    }
    void Build() const
    {
        const Content content(folder / "src");
        PackBuilder(content, folder / "out", "Linux").Write();
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("update-{}", getpid());
    const sourcepacks::Without without;
    Names failures;
};
