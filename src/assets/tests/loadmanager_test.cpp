#include "assets/tests/update_test.h"

#include "assets/packs/assetbundletrack.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

TEST_F(Update, PacksStayAsLongAsAGroupHoldsThem)
{
    Start start(folder);
    start.Enter();
    const auto isThere = [](std::string_view pack) { return AssetBundleManager::IsAssetBundleDownloaded(pack); };
    int calls = 0;
    Names told;
    const BundleLoad load = LoadManager::LoadAssetBundle(
        "town/a", "A",
        [&](Ref<AssetBundleUpdate>, const Names& names) {
            told = names;
            ++calls;
        },
        true);
    EXPECT_TRUE(load);
    EXPECT_FALSE(LoadManager::GetBundleAsset<TextAsset>("town/a", "sign")); // still loading
    ASSERT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    EXPECT_EQ(load.Error(), "");
    EXPECT_EQ(told, Names { "town/a" });
    EXPECT_EQ(LoadManager::GetBundleAsset<TextAsset>("town/a", "SIGN")->text, "welcome");
    EXPECT_FALSE(LoadManager::GetBundleAsset<Sprite>("town/a", "sign"));
    EXPECT_TRUE(LoadManager::IsInGroup("common/b", "A")); // the pack that town/a needs
    EXPECT_FALSE(LoadManager::LoadAssetBundle("town/a", "B", [&] { ++calls; }, true)); // loaded already, so there is no load to wait for
    EXPECT_EQ(calls, 2);
    LoadManager::UnloadAssetBundleGroup("A", true);
    EXPECT_TRUE(isThere("town/a") && isThere("common/b"));
    LoadManager::UnloadAssetBundle("town/a", "", true);
    EXPECT_TRUE(isThere("town/a")); // group B still uses it
    const auto held = LoadManager::GetBundleAsset<TextAsset>("town/a", "sign");
    LoadManager::UnloadAssetBundleGroup("B", true);
    EXPECT_FALSE(isThere("town/a"));
    EXPECT_EQ(LoadManager::GetBundleAsset<TextAsset>("town/a", "sign"), held); // an asset stays available while a pointer to it exists
    EXPECT_EQ(AssetBundleManager::LoadedAssetBundles.size(), 0u);

    {
        BundleUser user;
        user.LoadAssetBundle("town/a", "sign", [&] { calls = 10; });
        user.LoadAssetBundle("town/a", "sign", [&] { calls = 20; }); // replaces the first callback, which has the same key
        ASSERT_TRUE(start.client.PassUntil([&] { return calls >= 10; }));
        EXPECT_EQ(calls, 20);
    }
    EXPECT_FALSE(isThere("town/a")) << "its packs go with it";
}

TEST_F(Update, ScreensBringThePacksOfTheirPieces)
{
    Write("ui/Fight.xml", R"(<Templates><Row name="NeedTestBar" pack="fight/ui"><NeedTestLamp/></Row></Templates>)");
    Write("ui/Lamps.xml", R"(<Templates><Box name="NeedTestLamp" pack="common/ui"/></Templates>)");
    Build();
    Start start(folder);
    start.Enter();
    const BundleLoad load = LoadManager::LoadAssetBundle("fight/ui", "A", true);
    ASSERT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    EXPECT_TRUE(LoadManager::GetBundleAsset<Template>("fight/ui", "NeedTestBar")->Make(start.client.world));
    EXPECT_TRUE(LoadManager::IsInGroup("common/ui", "A"));
}

TEST_F(Update, AGroupReleasedTooEarlyIsGivenBackOnArrival)
{
    Start start(folder);
    start.Enter();
    const BundleLoad load = LoadManager::LoadAssetBundle({ "town/a", "icon/c" }, "gone", true);
    LoadManager::UnloadAssetBundleGroup("gone", true);
    ASSERT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    start.client.Pass(0.1);
    EXPECT_EQ(AssetBundleManager::LoadedAssetBundles.size(), 0u);
}

TEST_F(Update, AFailedLoadIsToldAndCanBeTriedAgain)
{
    Start start(folder);
    start.Enter();
    ASSERT_TRUE(start.Load({ "town/a" }));
    const auto file = start.client.world.Get<BundleCache>().PathOf("town/a", AssetBundleManager::GetAssetHash128("town/a"));
    std::filesystem::resize_file(file, 40);
    start.Web().faults = { { "/packs/Linux/town/a", http::Fault::Missing } };
    std::string error;
    const BundleLoad failed = LoadManager::LoadAssetBundle({ .names = "town/a", .onFailed = [&](const std::string& why) { error = why; } });
    ASSERT_TRUE(start.client.PassUntil([&] { return failed.IsDone(); }, 30));
    EXPECT_NE(error, "");
    EXPECT_EQ(failed.Error(), error);
    AssetBundleManager::overrideBaseDownloadingURL = { [](const std::string& name) { // another address, at which the download succeeds
        return name == "town/a" ? std::optional(AssetBundleManager::BaseDownloadingURL + "/") : std::nullopt;
    } };
    const BundleLoad again = LoadManager::LoadAssetBundle({ .names = "town/a" });
    ASSERT_TRUE(start.client.PassUntil([&] { return again.IsDone(); }));
    EXPECT_EQ(again.Error(), "");
    EXPECT_TRUE(LoadManager::GetBundleAsset<TextAsset>("town/a", "sign"));
    LoadManager::UnloadAllAssetBundle();
    EXPECT_EQ(AssetBundleManager::LoadedAssetBundles.size(), 0u);
}

TEST_F(Update, AScreenThatCannotBeHadIsOfferedAgain)
{
    PackBuilder(Content(), folder / "out", "Linux").Write();
    Start start(folder, { .folder = folder / "device", .packs = folder / "out" });
    start.Enter();
    ASSERT_TRUE(start.Load({ "town/ui/ui" }));
    const auto file = start.client.world.Get<BundleCache>().PathOf("town/ui/ui", AssetBundleManager::GetAssetHash128("town/ui/ui"));
    std::filesystem::remove(file);
    std::ofstream(file) << "damaged";
    start.Web().faults = { { "/packs/Linux/town/ui", http::Fault::Missing } };
    const auto isOpen = [] { return UIViewManager::HasPanelActiv("TipExplain"); };
    UIViewSwitcher::LoadToState(UIController::Canvas(), "TipExplain", ViewState::Show, int32_t(1));
    ASSERT_TRUE(start.client.PassUntil([&] { return isOpen() || start.client.ui->Find("btnEnter"); }, 30));
    start.Web().faults.clear();
    EXPECT_FALSE(isOpen());
    start.client.Pass(0.5);
    start.client.ui->Click("btnEnter");
    EXPECT_TRUE(start.client.PassUntil(isOpen));
}

TEST_F(Update, WhoeverWaitsForAnAssetHearsOfIt)
{
    Start start(folder);
    start.Enter();
    ASSERT_TRUE(start.Load({ "town/a" }));
    EXPECT_TRUE(AssetBundleManager::HashAssetBundle("town/a", true));
    EXPECT_FALSE(AssetBundleManager::HashAssetBundle("town/nowhere", true));
    for (const char* pack : { "town/a", "town/nowhere" }) {
        SCOPED_TRACE(pack);
        std::optional<Ptr<TextAsset>> sign;
        const auto record = LoadManager::GetBundleAssetAsync<TextAsset>(pack, "sign", [&](Ptr<TextAsset> asset) { sign = asset; });
        ASSERT_TRUE(start.client.PassUntil([&] { return record->IsDone(); }));
        ASSERT_TRUE(sign);
        EXPECT_EQ(bool(*sign), AssetBundleManager::HashAssetBundle(pack, false));
    }
}

TEST_F(Update, ALoadEndsWhenTheUpdateBeginsAnew)
{
    Start start(folder);
    start.Enter();
    start.Web().faults = { { "/packs/Linux/common/b", http::Fault::Missing } };
    const BundleLoad load = LoadManager::LoadAssetBundle("town/a", "A", true);
    start.client.Pass(0.5);
    EXPECT_FALSE(load.IsDone());
    start.Updater().ResetInit({}, "");
    EXPECT_TRUE(load.IsDone());
    EXPECT_NE(load.Error(), "");
    start.Web().faults.clear();
    start.Enter();
    EXPECT_TRUE(start.Load({ "town/a" }));
}

TEST_F(Update, APackWithoutWhatItNeedsFailsInsteadOfWaitingForEver)
{
    Start start(folder);
    start.Enter();
    AssetBundleManager::AssetBundleManifestObject->bundles["town/a"].needs = { "nowhere" };
    const BundleLoad load = LoadManager::LoadAssetBundle("town/a", "A", true);
    ASSERT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    EXPECT_NE(load.Error(), "");
}

TEST_F(Update, TheLastPictureAskedForWins)
{
    Write("content/packs.txt", "pack icon/c any=true\npack icon/d any=true\n");
    Build();
    Start start(folder);
    start.Enter();
    World& world = start.client.world;
    const auto image = world.Create("icon")->Add<Image>();
    AssetBundleTrack::GetSetImageSprite(image, "icon/d", "late");
    AssetBundleTrack::GetSetImageSprite(image, "icon/c", "wanted");
    ASSERT_TRUE(start.client.PassUntil([&] { return !image->src.empty() && AssetBundleManager::IsAssetBundleDownloaded("icon/d"); }));
    start.client.Pass(0.1);
    EXPECT_EQ(image->src, "icon/c/wanted");
    image->object->Destroy(When::Now);
    EXPECT_EQ(AssetBundleManager::LoadedAssetBundles.size(), 0u);
}

TEST_F(Update, TheLanguagesVariantStandsForThePack)
{
    Write("content/voice.en/greeting.json", "hello");
    Write("content/voice.ko/greeting.json", "annyeong");
    Write("content/packs.txt", "pack cast needs=voice.ko\npack icon/c any=true\n");
    Write("content/cast/names.json", "Mara");
    Build();
    Start start(folder);
    start.Enter();
    const BundleLoad load = LoadManager::LoadAssetBundle("cast", "A", true); // needs voice.ko, but the player's language is English
    ASSERT_TRUE(start.client.PassUntil([&] { return load.IsDone(); }));
    EXPECT_EQ(LoadManager::GetBundleAsset<TextAsset>("voice", "greeting")->text, "hello");
    EXPECT_EQ(LoadManager::GetBundleAsset<TextAsset>("voice.ko", "greeting")->text, "hello");
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded("voice.ko"));
}
