#include "assets/update/assetbundleupdate.h"
#include "assets/packs/bundlecache.h"
#include "assets/loading/loadmanager.h"
#include "assets/packs/programfiles.h"
#include "assets/packs/sourcepacks.h"
#include "core/globaldata.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"
#include "testing/client.h"
#include "tools/pack/builder.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <fstream>

// Each benchmark prints `ratio`: its time divided by that of the plain operation, measured in the same run.

namespace {

const std::filesystem::path folder = std::filesystem::temp_directory_path() / "assets-bench";

double Seconds(auto&& body)
{
    const auto start = std::chrono::steady_clock::now();
    body();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

std::string Settings(int number)
{
    StreamingAssetBundleInfo info;
    for (int i = 0; i < 12; ++i)
        info.bundles.push_back({ fmt::format("town/part_{}_{}", number, i), std::string(32, 'a'), uint32_t(i), "" });
    return json::serialize(ToJson(info));
}

}

/// Loads 1,000 settings records from a pack, compared with reading and decoding the same bytes. `ratio` should be at most 1.5.
static void ThousandAssets(benchmark::State& state)
{
    std::vector<std::string> texts, names;
    std::vector<StoredAsset> assets;
    for (int i = 0; i < 1000; ++i) {
        names.push_back(fmt::format("part{}", i));
        texts.push_back(Settings(i));
    }
    for (int i = 0; i < 1000; ++i)
        assets.push_back({ names[i], AssetKind::Record, "StreamingAssetBundleInfo", {}, texts[i] });
    std::filesystem::create_directories(folder);
    const std::string file = folder / "thousand.pack", plain = folder / "thousand.json";
    store::Replace(plain, values::Join(texts, ""));
    store::Replace(file, PackFile::Write(assets));
    double bare = 0, ours = 0;
    for (auto _ : state) {
        bare += Seconds([&] {
            const std::string bytes = store::ReadAll(plain);
            std::vector<Ptr<StreamingAssetBundleInfo>> all;
            for (size_t at = 0; const std::string& text : texts) {
                FromJson(*all.emplace_back(New<StreamingAssetBundleInfo>()), json::parse(std::string_view(bytes).substr(at, text.size())));
                at += text.size();
            }
            benchmark::DoNotOptimize(all);
        });
        ours += Seconds([&] {
            AssetBundle bundle("bench", PackFile::Open(file));
            for (const std::string& name : names)
                benchmark::DoNotOptimize(bundle.Load<StreamingAssetBundleInfo>(name));
        });
    }
    state.counters["ratio"] = ours / bare;
}
BENCHMARK(ThousandAssets)->Unit(benchmark::kMillisecond);

/// Downloads, checks and stores all packs from a local server, compared with a plain download of the same bytes. `ratio` should be at most
/// 2.
static void FirstUpdate(benchmark::State& state)
{
    spdlog::set_level(spdlog::level::err);
    const sourcepacks::Without without;
    std::string list;
    for (int i = 0; i < 120; ++i) {
        const auto pack = folder / "src/content/town" / fmt::format("part{}", i);
        std::filesystem::create_directories(pack);
        std::string bytes(500'000, char('a' + i % 26));
        std::ofstream(pack / "data.bin") << bytes << i;
        list += fmt::format("pack town/part{} lists=0\n", i);
    }
    std::ofstream(folder / "src/content/packs.txt") << list;
    PackBuilder(Content(folder / "src"), folder / "out", "Linux").Write();
    std::ofstream(folder / "out/AssetBundles/whole.bin") << std::string(60'000'000, 'x');
    double bare = 0, ours = 0;
    for (auto _ : state) {
        std::filesystem::remove_all(folder / "device");
        Client client({ .content = folder / "out/AssetBundles" });
        client.world.Get<store::Folder>().Use(folder / "device");
        GlobalData::I()->requestDownloadURL = client.servers.web.Address() + "/version";
        const auto updater = AssetBundleUpdate::CreateUpdate(true);
        client.PassUntil([] { return AssetBundleUpdate::IsInitialize; });
        bare += Seconds([&] {
            const auto transfer = client.world.Get<http::Client>().Send(
                { .address = client.servers.web.Address() + "/packs/whole.bin", .file = folder / "device/whole.bin" });
            client.PassUntil([&] { return transfer->IsDone(); });
        });
        ours += Seconds([&] {
            const std::string key = updater->LoadAssets(AssetBundleUpdate::GetBundleList("0"));
            client.PassUntil([&] { return updater->GetRequest(key).empty(); });
        });
        if (AssetBundleUpdate::CheckAssetBundleVersion(AssetBundleUpdate::GetBundleList("0")).size() > 0)
            state.SkipWithError("the update did not end well");
    }
    state.counters["ratio"] = ours / bare;
    std::filesystem::remove_all(folder);
}
BENCHMARK(FirstUpdate)->Unit(benchmark::kMillisecond)->Iterations(5);
