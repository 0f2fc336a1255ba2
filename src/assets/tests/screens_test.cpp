#include "assets/tests/update_test.h"

#include "assets/loading/loader.h"
#include "assets/loading/loadprogressui.h"
#include "assets/update/updatapackageview.h"
#include "assets/update/updatetestingui.h"
#include "assets/packs/bundlecache.h"
#include "boot/cover/logoscript.h"
#include "boot/cover/startscene.h"
#include "core/application.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "tools/pack/build.h"
#include "ui/framework/loading/loaderui.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewswitcher.h"

TEST_F(Update, AsksBeforeALargeDownloadOverAPhonesOwnConnection)
{
    for (const char* answer : { "btnYes", "btnCancel", "none is asked" }) {
        SCOPED_TRACE(answer);
        std::filesystem::remove_all(folder / "device");
        Start start(folder);
        const Ref<Ui> ui = UIController::Make(start.client.world);
        ASSERT_EQ(start.Init(), "");
        const bool isAsked = std::string_view(answer).starts_with("btn");
        UpdateTestingUI::isOnMobileData = [] { return true; };
        AssetBundleManager::assetInfos["common/b"].size = (10 << 20) + (isAsked ? 1 : 0) - AssetBundleManager::assetInfos["town/a"].size;
        bool isLoaded = false, isRefused = false;
        start.Updater().OnDownloadCompleted.Add([&](Ref<AssetBundleUpdate>, const Names&, const std::string&) { isLoaded = true; });
        start.Updater().OnNetDownloadCancel.Add([&](Ref<AssetBundleUpdate>, const Names&, const std::string&) { isRefused = true; });
        start.Updater().LoadAssets({ "town/a" });
        start.client.Pass(0.5);
        EXPECT_EQ(isLoaded, !isAsked);
        if (isAsked) {
            ui->Click(answer);
            start.client.Pass(0.5);
            EXPECT_EQ(isLoaded, answer == std::string_view("btnYes"));
            EXPECT_EQ(isRefused, answer == std::string_view("btnCancel"));
            EXPECT_EQ(std::exchange(Application::isQuitting, false), isRefused);
        }
        EXPECT_FALSE(ui->Find("downloadProgress")); // the window with the progress is closed
    }
}

struct LoadingScreen : GameTest {
    const Ref<Ui> ui = client.ui;
    const Ref<LoadProgressUI> screen = LoadManager::CreateInstance(true)->LoadSceneUI();
};

TEST_F(LoadingScreen, ShowsHowFarAllWorkIs)
{
    using Type = LoadingProgressInfo::ProgressType;
    int completed = 0;
    screen->Begin();
    const auto custom = screen->AddHandle(Type::Custom, {}, [&](auto, auto) { ++completed; }, 100);
    EXPECT_TRUE(screen->StartProgress({}, [&](auto) { completed += 10; }, 0.5));
    EXPECT_FALSE(screen->StartProgress());
    client.Pass(0.2);
    EXPECT_TRUE(screen->object->Active()); // the second `StartProgress` has no delay
    custom->SetCustomProgress(0, 55, 1);
    client.Pass(0.5);
    EXPECT_NEAR(custom->CustomProgress(), 27.5, 2);
    custom->SetCustomProgress(20);
    client.Pass(0.6);
    EXPECT_EQ(ui->TextOf("txtPro"), "55%");
    custom->SetCustomProgress(100);
    client.Pass(0.1);
    EXPECT_EQ(completed, 1);
    EXPECT_TRUE(screen->object->Active()); // stays until `EndBegin`, because more work may be added
    screen->EndBegin();
    client.Pass(0.1);
    EXPECT_EQ(completed, 11);
    EXPECT_FALSE(screen->object->Active());
}

TEST_F(LoadingScreen, StaysAwayFromShortLoads)
{
    const auto work = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom);
    screen->StartProgress(0.5);
    client.Pass(0.4);
    work->SetCustomProgress(1);
    client.Pass(0.4);
    EXPECT_FALSE(screen->object->Active());
}

TEST_F(LoadingScreen, AShortWaitForAScreenOrAResourceShowsNothing)
{
    int loaded = 0;
    LoadManager::LoadResourcesAsync<TextAsset>(std::vector<std::string> { "Templets/A", "Templets/B" }, {}, [&] { ++loaded; }, "test");
    LoaderUI::SetLoaderUIShowHide(true);
    client.Pass(0.2);
    EXPECT_EQ(loaded, 1);
    EXPECT_FALSE(LoadManager::I()->LoadResourcesUI()->object->Active());
    const auto curtain = ui->Find("LoaderUI");
    EXPECT_EQ(curtain->alpha, 0);
    client.Pass(0.5);
    EXPECT_EQ(curtain->alpha, 1);
    LoaderUI::SetLoaderUIShowHide(false);
    EXPECT_FALSE(curtain->object->Active());
}

TEST_F(LoadingScreen, TheNoticeOfANewProgramComesInFrontAndGoesBack)
{
    const auto page = templates.Make("UpdataPackageUI", *client.ui);
    const auto notice = page->FindAll<UpdataPackageView>().at(0);
    EXPECT_EQ(notice->transform->Parent(), page);
    notice->SetData(New<DownloadURLResponse>(DownloadURLResponse { .tipUp = 1, .title = "A new ship" }));
    EXPECT_EQ(notice->transform->Parent(), UIController::CanvasFront());
    notice->OnClickClose();
    EXPECT_EQ(notice->transform->Parent(), page);
    EXPECT_FALSE(notice->object->Active());
}

TEST_F(LoadingScreen, FollowsScenes)
{
    templates.LoadText(
        "scenes.xml", R"(<Templates><Scene name="TestTown"><Object id="house"/></Scene><Scene name="TestFair"/></Templates>)");
    std::string done;
    const auto loose = world.Create("loose"), kept = world.Create("kept");
    KeepOnLoad(*kept);
    LoadManager::LoadLevelAsync("TestTown", [&] { done += "A"; });
    LoadManager::LoadLevelAdditiveAsync("TestFair", [&] { done += "B"; });
    client.Pass(0.2);
    EXPECT_EQ(done, "B"); // if loads overlap, only the last callback is called
    EXPECT_TRUE(world.Find("house") && kept && !loose);
    EXPECT_EQ(world.Get<Scenes>().Open(), (std::vector<std::string> { "TestTown", "TestFair" }));
    EXPECT_EQ(LoadManager::LoadBundleLevelAsync("no/such/pack", "TestTown").isDone(), true);
    const SceneLoad missing = LoadManager::LoadLevelAsync("Nowhere");
    client.Pass(0.2);
    EXPECT_NE(missing.Error(), "");
    EXPECT_TRUE(world.Find("house")); // a failed load leaves the open scenes as they are
    world.routines.Start(LoadManager::UnloadCurrentSceneAsync({ "TestFair" }));
    client.Pass(0.2);
    EXPECT_EQ(world.Get<Scenes>().Open(), std::vector<std::string> { "TestFair" });
}

/// Builds the packs of the game, which the clients in these tests download as players' clients do.
struct PackedGame : testing::Test {
    PackedGame() { BuildPacks(folder); }
    ~PackedGame() override { std::filesystem::remove_all(folder); }

    /// Writes the version service's answer: there is a new program, and `url` is the address of the packs.
    void Answer(std::string_view url) const
    {
        store::Replace(folder / "AssetBundles/answer.json",
            fmt::format(R"({{"tipUp": 1, "title": "A new ship", "url": "{}",
            "content": "Version 2 has put to sea. The old one still floats, for now.", "urlUp": "https://127.0.0.1/ship"}})",
                url));
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("packed-game-{}", getpid());
};

TEST_F(PackedGame, TellsOfANewProgramWithEveryAnswerAndLetsTheOldOneGoOn)
{
    Client client({ .packs = folder });
    const auto isTold = [&] {
        return client.PassUntil([&] { return client.ui->Find("txtCont") && client.ui->TextOf("txtCont").starts_with("Version 2"); }, 8);
    };
    GlobalData::I()->requestDownloadURL = client.servers.web.Address() + "/packs/answer.json";
    Answer("");
    StartScene::Open();
    ASSERT_TRUE(isTold());
    Answer(client.servers.web.Address() + "/packs/");
    client.ui->Click("btnClose"); // the first answer had no address of packs, so the client requests it again
    ASSERT_TRUE(isTold());
    client.ui->Click("btnClose");
    EXPECT_TRUE(client.PassUntil([&] { return bool(client.ui->Find("btnLogin")); }, 8));
}

/// Damages a pack that the start needs, and one whose new download fails at first.
TEST_F(PackedGame, MendsDamagedPacks)
{
    std::vector<std::filesystem::path> files;
    {
        Client client({ .folder = folder / "device", .packs = folder });
        StartScene::Open();
        ASSERT_TRUE(client.PassUntil([] { return LogoScript::instance() && LogoScript::instance()->isOK; }));
        for (const char* pack : { "town/ui/ui", "audio/role" })
            files.push_back(client.world.Get<BundleCache>().PathOf(pack, AssetBundleManager::GetAssetHash128(pack)));
    }
    for (const auto& file : files)
        store::Replace(file, "not what it was");
    Client client({ .folder = folder / "device", .packs = folder });
    client.servers.web.faults = { { "/packs/Linux/audio/role", http::Fault::Missing } };
    StartScene::Open();
    ASSERT_TRUE(client.PassUntil([&] { return bool(client.ui->Find("btnEnter")); }, 30));
    EXPECT_FALSE(LogoScript::instance()->isOK);
    client.servers.web.faults.clear();
    client.Pass(0.5);
    client.ui->Click("btnEnter");
    EXPECT_TRUE(client.PassUntil([&] { return LogoScript::instance()->isOK && client.ui->Find("btnLogin"); }));
}

TEST_F(PackedGame, OfScreensThatReplaceEachOtherTheLastWishStays)
{
    Client client({ .packs = folder });
    StartScene::Open();
    ASSERT_TRUE(client.PassUntil([&] { return bool(client.ui->Find("btnLogin")); }, 8));
    templates.LoadText("slow screens", R"(<Templates>
        <UIView name="TestSlow"><BundleReference bundleRef="sprites/minimaps"/></UIView>
        <UIView name="TestSlower"><BundleReference bundleRef="sprites/names"/></UIView>
        <UIView name="TestQuick" isKept="true"/></Templates>)");
    LoadManager::UnloadAllAssetBundle(); // so that the screens have to load their packs
    const auto place = client.world.Create("place", UIController::Canvas());
    place->Add<Box>();
    const auto ask = [&](const char* name) { UIViewSwitcher::LoadToState(place, name, ViewState::Show); };
    for (const char* slow : { "TestSlow", "TestSlower" }) { // in the second pass, the quick screen exists already
        SCOPED_TRACE(slow);
        ask(slow);
        EXPECT_TRUE(UIViewLoader::IsLoading(slow));
        ask("TestQuick");
        ASSERT_TRUE(client.PassUntil([] { return !UIViewLoader::IsLoading(); }));
        client.Pass(1);
        EXPECT_TRUE(UIViewManager::HasPanelActiv("TestQuick"));
        EXPECT_FALSE(UIViewManager::HasPanelActiv(slow));
    }
}
