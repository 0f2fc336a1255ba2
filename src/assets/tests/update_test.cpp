#include "assets/tests/update_test.h"

#include "platform/digest/digest.h"
#include "platform/tests/fulldisk.h"
#include "platform/workers.h"

#include <future>

#include <zlib.h>

TEST_F(Update, FetchesWhatIsMissingAndNothingTwice)
{
    {
        Start first(folder);
        ASSERT_EQ(first.Init(), "");
        const Names list = AssetBundleUpdate::GetBundleList("0");
        EXPECT_EQ(list, (Names { "shop/d", "town/a" }));
        EXPECT_EQ(AssetBundleUpdate::GetBundleList("1"), (Names { "common/b", "data/content" })); // packs that are in no list
        EXPECT_GT(first.Updater().GetSizeForDown(list, true, true).netSize, 300'000);
        EXPECT_TRUE(first.Load(list));
        EXPECT_EQ(first.Updater().GetSizeForDown(list, true, true).netSize, 0);
        EXPECT_EQ(AssetBundleManager::LoadedAssetBundles.size(), 0u); // the packs were only downloaded, not opened
        const BundleCache& cache = first.client.world.Get<BundleCache>();
        EXPECT_TRUE(cache.Has("common/b", AssetBundleManager::GetAssetHash128("common/b")));
        // not downloaded, because it comes with the program
        EXPECT_FALSE(cache.Has("shop/d", AssetBundleManager::GetAssetHash128("shop/d")));
    }
    Start again(folder);
    again.Web().faults = { { "/packs/Linux/town", http::Fault::Missing }, { "/packs/Linux/common", http::Fault::Missing } };
    ASSERT_EQ(again.Init(), "");
    EXPECT_TRUE(again.Load(AssetBundleUpdate::GetBundleList("0")));
}

/// While a server is flooded with requests, hardly anything can be downloaded. So the client uses the packs beside the program.
TEST_F(Update, DownloadsOnlyWhatDiffersFromThePacksBesideTheProgram)
{
    std::filesystem::copy(folder / "out/AssetBundles", folder / "beside", std::filesystem::copy_options::recursive);
    {
        Start start(folder);
        start.client.world.Get<ProgramFiles>().packs = folder / "beside";
        start.Web().faults = { { "/packs/", http::Fault::Missing }, { "/packs/Linux/version.txt", http::Fault::None } };
        ASSERT_EQ(start.Init(), "");
        EXPECT_TRUE(start.Load({ "town/a", "icon/c" }));
    }
    std::filesystem::remove_all(folder / "device");
    Write("content/town/a/sign.json", "welcome back");
    Build();
    Start newer(folder);
    newer.client.world.Get<ProgramFiles>().packs = folder / "beside";
    newer.Web().faults = { { "/packs/Linux/common", http::Fault::Missing } };
    ASSERT_EQ(newer.Init(), "");
    EXPECT_TRUE(newer.Load({ "town/a", "icon/c" }));
}

/// Windows that are open at the same time have folders of their own, but the packs take space only once.
TEST_F(Update, SharesThePacksOfTheFirstWindow)
{
    const auto open = [this](Start& window, const char* name) {
        window.client.world.Get<store::Folder>().Use(folder / "device" / name, folder / "device");
        EXPECT_EQ(window.Init(), "");
        EXPECT_TRUE(window.Load({ "town/a" }));
        return window.client.world.Get<BundleCache>().PathOf("town/a", AssetBundleManager::GetAssetHash128("town/a"));
    };
    std::filesystem::path first;
    {
        Start window(folder);
        first = open(window, "");
    }
    {
        Start second(folder);
        second.Web().faults = { { "/packs/Linux/town", http::Fault::Missing }, { "/packs/Linux/common", http::Fault::Missing } };
        EXPECT_TRUE(std::filesystem::equivalent(open(second, "game-2"), first));
    }
    store::Replace(first, "damaged");
    Start third(folder);
    EXPECT_EQ(store::ReadAll(open(third, "game-3")), store::ReadAll(folder / "out/AssetBundles/Linux/town/a.pack"));
}

TEST_F(Update, SurvivesServersThatFail)
{
    using enum http::Fault;
    for (const http::Fault fault : { Missing, Failing, Damaged, Broken, Silent }) {
        SCOPED_TRACE(int(fault));
        Build();
        Start start(folder);
        ASSERT_EQ(start.Init(), "");
        start.Web().faults = { { "/packs/Linux/common/b", fault } };
        bool isLoaded = false;
        start.Updater().OnDownloadCompleted.Add([&](Ref<AssetBundleUpdate>, const Names&, const std::string&) { isLoaded = true; });
        start.Updater().LoadAssets({ "town/a" });
        EXPECT_FALSE(start.client.PassUntil([&] { return isLoaded; }, 25));
        EXPECT_FALSE(start.client.world.Get<BundleCache>().Has("common/b", AssetBundleManager::GetAssetHash128("common/b")));
        start.Web().faults.clear();
        EXPECT_TRUE(start.client.PassUntil([&] { return isLoaded; }, 60)); // the client tries again by itself after a while
        std::filesystem::remove_all(folder / "device");
    }
}

TEST_F(Update, TellsWhatIsWrongWithTheVersionsAndBeginsAnew)
{
    const std::map<std::string, std::pair<http::Fault, std::string>> steps { { "/version", { http::Fault::Missing, "102" } },
        { "/packs/Linux/version.txt", { http::Fault::Missing, "103" } },
        { "/packs/Linux/assetbundleinfo", { http::Fault::Damaged, "107" } }, { "/packs/Linux/Linux", { http::Fault::Damaged, "105" } },
        { "/packs/Linux/bundlerequestlist", { http::Fault::Broken, "102" } },
        { "/packs/Linux/newversionlist", { http::Fault::Damaged, "108" } } };
    for (const auto& [path, step] : steps) {
        SCOPED_TRACE(path);
        Start start(folder);
        start.Web().faults = { { path, step.first } };
        EXPECT_TRUE(start.Init().starts_with(step.second)) << start.Updater().Error();
        EXPECT_FALSE(AssetBundleUpdate::IsInitialize);
        start.Web().faults.clear();
        start.Updater().ResetInit({}, "");
        EXPECT_EQ(start.Init(), "");
        std::filesystem::remove_all(folder / "device");
    }
}

TEST_F(Update, NeverWaitsForAServerThatNobodyNamed)
{
    for (const char* reply : { R"({"code": 0})", R"({"code": 3})", "[]" }) {
        SCOPED_TRACE(reply);
        store::Replace(folder / "out/AssetBundles/reply.json", reply);
        Start start(folder);
        GlobalData::I()->requestDownloadURL = start.Web().Address() + "/packs/reply.json";
        EXPECT_NE(start.Init(), "");
    }
    failures.clear();
}

TEST_F(Update, DownloadsWhatCameDamagedWithTheProgram)
{
    std::filesystem::resize_file(folder / "out/app/assetfiles", 100);
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    EXPECT_TRUE(start.Load({ "shop/d" }));
    failures.clear();
}

/// A power failure can damage many files at once.
TEST_F(Update, ReplacesAllPacksThatAreDamagedOnTheDevice)
{
    {
        Start first(folder);
        ASSERT_EQ(first.Init(), "");
        EXPECT_TRUE(first.Load({ "town/a", "icon/c", "shop/d" }));
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "device/packs"))
        if (entry.is_regular_file())
            std::filesystem::resize_file(entry, entry.file_size() / 2);
    std::fstream installed(folder / "out/app/assetfiles", std::ios::binary | std::ios::in | std::ios::out);
    const auto whole = PackFile::Open(folder / "out/app/assetfiles");
    const std::string_view pack = whole->Named("assetpack/AssetBundles/shop/d").first->bytes;
    installed.seekp(pack.data() + pack.size() - 1 - whole->Bytes().data()).put('x').flush();
    Start again(folder);
    ASSERT_EQ(again.Init(), "");
    EXPECT_TRUE(again.Load({ "town/a", "icon/c", "shop/d" }));
}

/// If a caller waits for a load, it ends with an error after a while, so that the caller can inform the player.
TEST_F(Update, GivesUpAfterAWhileWhereSomebodyWaits)
{
    Start start(folder);
    start.Enter();
    for (const auto& [fault, text] : { std::pair(http::Fault::Broken, "54"), { http::Fault::Missing, "113" } }) {
        SCOPED_TRACE(text);
        start.Web().faults = { { "/packs/Linux/common/b", fault } };
        const BundleLoad load = LoadManager::LoadAssetBundle("town/a", true);
        EXPECT_FALSE(start.client.PassUntil([&] { return load.IsDone(); }, 10));
        EXPECT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }, 30));
        EXPECT_EQ(load.Error(), text);
    }
    start.Web().faults.clear();
    const BundleLoad load = LoadManager::LoadAssetBundle("town/a", true);
    EXPECT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    EXPECT_EQ(load.Error(), "");
}

namespace {

json::object Infos(const std::filesystem::path& list)
{
    return json::parse(PackFile::Open(list / "assetbundleinfo.pack")->Assets().front().bytes).as_object();
}

/// Replaces the server's list of packs, as an attacker could. `list` is the folder with the list.
void Forge(const std::filesystem::path& list, const json::object& infos)
{
    const std::string forged = PackFile::Write({ { "assetbundleinfo", AssetKind::Text, {}, {}, json::serialize(infos) } });
    json::value version = json::parse(store::ReadAll(list / "version.txt"));
    version.at(1) = fmt::format("{}|{}", digest::Md5(forged), PackFile::FromBytes(forged)->Crc());
    store::Replace(list / "assetbundleinfo.pack", forged);
    store::Replace(list / "version.txt", json::serialize(version));
}

/// Changes the last four bytes of the text so that its CRC-32 is `wanted`.
void GiveChecksum(std::string& text, uint32_t wanted)
{
    const z_crc_t* table = get_crc_table();
    uint32_t state = ~wanted;
    for (int i = 0; i < 4; ++i) {
        const auto* step = std::find_if(table, table + 256, [&](uint32_t each) { return each >> 24 == state >> 24; });
        state = (state ^ *step) << 8 | uint32_t(step - table);
    }
    const size_t rest = text.size() - 4;
    state ^= ~uint32_t(crc32(0, reinterpret_cast<const Bytef*>(text.data()), uInt(rest)));
    std::memcpy(&text[rest], &state, 4);
}

}

TEST_F(Update, NeverWritesOutsideItsCache)
{
    const auto list = folder / "out/AssetBundles/Linux";
    json::object infos = Infos(list);
    const json::value good = infos.at("town/a");
    for (const char* name :
        { "../../outside", "/tmp/outside", "a//b", "a\\b", "c:b", "", "town/a/0123456789abcdef0123456789abcdef/__data" })
        infos[name] = good;
    std::filesystem::create_directories(folder / "victim");
    std::ofstream(folder / "victim/__data") << "what would be taken for a damaged pack";
    infos["town/a"].as_object()["m_newHash128"] = "../../../../victim";
    Forge(list, infos);
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    for (const auto& [name, info] : AssetBundleManager::assetInfos)
        EXPECT_TRUE(IsSafeBundleName(name)) << name;
    EXPECT_TRUE(start.Load({ "town/a", "../../outside" }));
    EXPECT_TRUE(std::filesystem::exists(folder / "victim/__data"));
}

/// An attacker between the client and the servers delivers a forged pack with the checksum of the true one. The next update without the
/// attacker has to replace it.
TEST_F(Update, KeepsNoPackOfSomebodyBetween)
{
    const auto list = folder / "out/AssetBundles/Linux";
    const auto packIn = [&](Start& start) {
        return store::ReadAll(start.client.world.Get<BundleCache>().PathOf("town/a", AssetBundleManager::GetAssetHash128("town/a")));
    };
    const std::string honest = store::ReadAll(list / "town/a.pack");
    std::string forged = PackFile::Write({ { "sign", AssetKind::Text, {}, {}, "give me your password    " } });
    json::object infos = Infos(list);
    AssetInfo info;
    FromJson(info, infos.at("town/a"));
    GiveChecksum(forged, info.crc);
    infos["town/a"]
        = { { "size", forged.size() }, { "hash128", digest::Md5(forged) }, { "crc", info.crc }, { "m_newHash128", info.NewHash128() } };
    store::Replace(list / "town/a.pack", forged);
    Forge(list, infos);
    {
        Start between(folder);
        ASSERT_EQ(between.Init(), "");
        EXPECT_TRUE(between.Load({ "town/a" }));
        EXPECT_EQ(packIn(between), forged);
    }
    Build();
    ASSERT_EQ(store::ReadAll(list / "town/a.pack"), honest);
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    EXPECT_TRUE(start.Load({ "town/a" }));
    EXPECT_EQ(packIn(start), honest);
}

/// An attacker's list names a pack whose folder lies where the file of a true pack belongs. The next update has to store the true pack
/// there all the same.
TEST_F(Update, HasRoomForPacksWhateverSomebodyBetweenNamed)
{
    const auto list = folder / "out/AssetBundles/Linux";
    json::object infos = Infos(list);
    AssetInfo info;
    FromJson(info, infos.at("town/a"));
    const std::string name = fmt::format("town/a/{}/__data", info.NewHash128());
    infos[name] = json::value(infos.at("icon/c"));
    std::filesystem::create_directories((list / name).parent_path());
    std::filesystem::copy_file(list / "icon/c.pack", list / (name + ".pack"));
    const auto known = PackFile::Open(list / "Linux.pack");
    json::object manifest = json::parse(known->Assets().front().bytes).as_object();
    manifest[name] = json::value(manifest.at("icon/c"));
    const std::string text = json::serialize(manifest);
    store::Replace(list / "Linux.pack", PackFile::Write({ { "AssetBundleManifest", AssetKind::Text, {}, {}, text } }));
    json::value version = json::parse(store::ReadAll(list / "version.txt"));
    version.at(0) = digest::Md5(store::ReadAll(list / "Linux.pack"));
    store::Replace(list / "version.txt", json::serialize(version));
    Forge(list, infos);
    {
        Start between(folder);
        ASSERT_EQ(between.Init(), "");
        between.Load({ name });
    }
    std::filesystem::remove_all(list / "town/a");
    Build();
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    EXPECT_TRUE(start.Load({ "town/a" }));
}

TEST_F(Update, CleansOldVersionsAndNothingElse)
{
    const auto cache = folder / "device/packs";
    const std::string old(32, 'a');
    {
        Start start(folder);
        ASSERT_EQ(start.Init(), "");
        EXPECT_TRUE(start.Load({ "town/a" }));
        for (const auto& file : { "town/a/" + old + "/__data", "gone/e/" + old + "/__data", std::string("town/notes.txt") }) {
            std::filesystem::create_directories((cache / file).parent_path());
            std::ofstream(cache / file) << "x";
        }
        std::filesystem::create_directory_symlink(folder / "src", cache / "link");
        std::ofstream(folder / "device/packs.unfinished" / ("town,a." + old)) << "half";
        AssetBundleUpdate::doCachingMakeUsed = true;
        start.client.Pass(0.1);
        EXPECT_TRUE(start.client.world.Get<BundleCache>().Has("town/a", AssetBundleManager::GetAssetHash128("town/a")));
    }
    EXPECT_FALSE(std::filesystem::exists(cache / "town/a" / old));
    EXPECT_FALSE(std::filesystem::exists(cache / "gone"));
    EXPECT_TRUE(std::filesystem::is_empty(folder / "device/packs.unfinished"));
    EXPECT_TRUE(std::filesystem::exists(cache / "town/notes.txt"));
    EXPECT_TRUE(std::filesystem::exists(folder / "src/content/town/a/sign.json"));
}

/// Cleaning deletes what isn't in the list of packs. That list may be out of date when the update begins anew.
TEST_F(Update, CancelsTheCleaningWhenItBeginsAnew)
{
    const auto pack = folder / "device/packs/gone/e" / std::string(32, 'a'), unfinished = folder / "device/packs.unfinished/new";
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    std::filesystem::create_directories(pack);
    std::filesystem::create_directories(unfinished.parent_path());
    std::ofstream(unfinished) << "half";
    World& world = start.client.world;
    std::promise<void> release;
    const std::shared_future<void> wait(release.get_future());
    for (int thread = 0; thread < 2; ++thread) // keeps the worker threads busy, so that cleaning can't begin before `release` is set
        world.Get<Workers>().Run([wait] { wait.wait(); }, [] {});
    AssetBundleUpdate::doCachingMakeUsed = true;
    world.Frame(0.01);
    world.Frame(0.01);
    AssetBundleUpdate::doCachingMakeUsed = false;
    start.Updater().ResetInit({}, "");
    release.set_value();
    EXPECT_EQ(start.Init(), "");
    start.client.Pass(0.1);
    EXPECT_TRUE(std::filesystem::exists(pack));
    EXPECT_TRUE(std::filesystem::exists(unfinished));
}

TEST_F(Update, GoesOnWhereItWasInterrupted)
{
    {
        Start start(folder);
        ASSERT_EQ(start.Init(), "");
        start.Web().faults = { { "/packs/Linux/common/b", http::Fault::Broken } };
        start.Updater().LoadAssets({ "town/a", "icon/c" });
        start.client.Pass(0.5);
    } // the program ends during the download
    Start again(folder);
    again.Web().faults = { { "/packs/Linux/town/a", http::Fault::Missing }, { "/packs/Linux/icon/c", http::Fault::Missing } };
    ASSERT_EQ(again.Init(), "");
    EXPECT_TRUE(again.Load({ "town/a", "icon/c" }));
}

TEST_F(Update, SurvivesAFullDisk)
{
    Start start(folder);
    ASSERT_EQ(start.Init(), "");
    std::optional<FullDisk> full(100'000);
    int told = 0;
    start.Updater().OnDownloadNetWWWsError.Add([&](Ref<AssetBundleUpdate>) { ++told; });
    bool isLoaded = false;
    start.Updater().OnDownloadCompleted.Add([&](Ref<AssetBundleUpdate>, const Names&, const std::string&) { isLoaded = true; });
    start.Updater().LoadAssets({ "town/a" });
    start.client.Pass(2);
    full.reset();
    EXPECT_EQ(told, 1); // only once, as the player decides when to try again
    EXPECT_FALSE(isLoaded);
    start.Updater().DownloadErrorNetWWWs();
    start.Updater().downloadNetErrorWWWs = true;
    EXPECT_TRUE(start.client.PassUntil([&] { return isLoaded; }));
}

TEST_F(Update, ABattleServerTakesItsPacksFromAFolder)
{
    Start start(folder);
    start.Web().faults = { { "/", http::Fault::Missing } };
    const auto object = start.client.world.Create("update", nullptr, Born::Inactive);
    start.updater = object->Add<AssetBundleUpdate>();
    start.updater->useServerMode = true;
    object->Active(true);
    ASSERT_EQ(start.Init(), "");
    EXPECT_TRUE(start.Load({ "town/a" }));
    EXPECT_FALSE(std::filesystem::exists(folder / "device/packs"));
}
