#include "boot/loading/sceneopencontroller.h"

#include "assets/update/assetbundleupdate.h"
#include "assets/update/updatetestingui.h"
#include "boot/cover/gameentry.h"
#include "boot/cover/logoscript.h"
#include "core/languagecoverdata.h"
#include "net/socketcontroller.h"
#include "platform/audio/mixer.h"
#include "platform/film/film.h"
#include "platform/motion/animator.h"
#include "platform/stage/set.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/framework/loading/loaderui.h"

DESCRIBE(SceneOpenController, ani, uiSliderController, uiSliderControllerObj, uiSliderControllerText, txtLoadContent, btnSkip,
    CheckSliderActive, OnClickSkip, PlayAnimationEnd, PlayPointSound, PlayAnimationBg1, PlayMovie)

namespace {

std::string Megabytes(int64_t bytes) { return values::Fixed(double(bytes) / 1024 / 1024, 2) + "M"; }

Ref<AssetBundleUpdate> Updater() { return LogoScript::instance() ? LogoScript::instance()->updateTesting : nullptr; }

/// The sounds for points of the introduction; the key is the number of the point.
const std::multimap<int32_t, const char*> points { { 101, "Open0" }, { 201, "Open1" }, { 301, "Open2" }, { 401, "Open3" }, { 501, "Open4" },
    { 601, "Open5" }, { 601, "Open6" }, { 701, "Open7" }, { 801, "Open8" }, { 802, "Open13" }, { 803, "Open14" }, { 804, "Open15" },
    { 805, "Open17" }, { 806, "Open18" }, { 901, "Open10" }, { 1001, "Open9" }, { 2001, "Open11" }, { 2002, "Open16" },
    { 3001, "Open12" } };

}

std::string SceneOpenController::Progress::Line() const
{
    if (streaming != streamingTotal)
        return LanguageCoverData::GetCover(121); // "Unpacking, no network needed"
    // "Downloading"
    return netTotal == 0 ? "" : fmt::format("{}\n{}/{}", LanguageCoverData::GetCover(122), Megabytes(net), Megabytes(netTotal));
}

float SceneOpenController::Progress::Share() const
{
    const int64_t all = streamingTotal + (netTotal > 0 ? netTotal : expectedNet);
    return all == 0 ? 0 : std::clamp(float(net + streaming) / float(all), 0.f, 1.f);
}

void SceneOpenController::OnCreate()
{
    UpdateTestingUI::OnClickYes = { *this, &SceneOpenController::OnClickYes };
    LogoScript::OnDownloadCompleted().Add(*this, &SceneOpenController::OnDownloadCompleted);
    LoaderUI::SetLoaderUIShowHide(false);
    btnSkip->Shown(false);
    uiSliderControllerObj->Shown(false);
    Later(1, "CheckSliderActive"); // a download that ends before that shows no progress
}

void SceneOpenController::OnDestroy() { UpdateTestingUI::OnClickYes = {}; }

/// Shows the progress of the download. If it has already ended before this object could listen, its end is handled here.
void SceneOpenController::CheckSliderActive()
{
    const bool isDone = !Updater() || Updater()->IsDone();
    uiSliderControllerObj->Shown(!isDone);
    if (isDone && !isDownEnd)
        OnDownloadCompleted();
}

/// Called when the download is over. If the introduction is, too, the player creates a role now.
void SceneOpenController::OnDownloadCompleted()
{
    uiSliderControllerObj->Shown(false);
    btnSkip->Shown(true);
    isDownEnd = true;
    if (isPlayEnd)
        ChangeScene();
}

/// Called when the introduction is over. If the download is, too, the player creates a role now.
void SceneOpenController::PlayAnimationEnd()
{
    isPlayEnd = true;
    if (UpdateTestingUI::instance)
        UpdateTestingUI::instance->isShowTip2 = true;
    if (isDownEnd)
        ChangeScene();
    uiSliderControllerObj->Shown(false);
}

/// Opens the scene in which the player creates a role.
void SceneOpenController::ChangeScene()
{
    if (std::exchange(isChangeScene, true))
        return;
    SocketController::initLoadTip();
    GameEntry::MakeRole();
}

/// Called when the player presses "Yes" in the download window. Plays the introduction.
void SceneOpenController::OnClickYes()
{
    if (UpdateTestingUI::instance)
        UpdateTestingUI::instance->isShowTip2 = false;
    PlayAnimation();
}

void SceneOpenController::PlayAnimation()
{
    ani->speed = 1;
    PlayAnimationBg1();
    ani->Play("Store_Main_II");
}

/// Jumps to the end of the introduction, which then calls PlayAnimationEnd.
void SceneOpenController::OnClickSkip()
{
    btnSkip->Shown(false);
    ani->Play("Store_Main_01", 1);
}

void SceneOpenController::PlayMovie() { Start(Movie()); }

/// Plays the film. The introduction and everything else in its scene stop until it ends.
Routine SceneOpenController::Movie()
{
    std::vector<Ref<motion::Animator>> waiting { ani };
    if (const auto eye = world.Find<stage::Eye>(); eye && eye->transform->Parent())
        std::ranges::copy(eye->transform->Parent()->FindAll<motion::Animator>(), std::back_inserter(waiting));
    const auto speed = [&](float factor) {
        for (const auto& animator : waiting)
            if (animator)
                animator->speed = factor;
    };
    speed(0);
    const Ref<Film> film = Film::Play(object, "StoreOpen", Film::Skip::Never, /*seconds=*/5);
    co_await Until([film] { return !film; });
    co_await EndOfFrame();
    speed(1);
    PlayAnimationBg1();
}

void SceneOpenController::PlayAnimationBg1() { world.Get<audio::Mixer>().Play("OpenBackground"); }

/// Plays the sounds for a point of the introduction.
void SceneOpenController::PlayPointSound(int32_t index)
{
    for (auto [sound, end] = points.equal_range(index); sound != end; ++sound)
        world.Get<audio::Mixer>().Play(sound->second);
}

/// Shows the progress of the download.
void SceneOpenController::OnFrame()
{
    const Ref<AssetBundleUpdate> update = Updater();
    if (!update)
        return;
    const Progress progress { update->currentNetDownloadSize, update->totalNetDownloadSize, 0, 0, AssetBundleUpdate::firstNetSize };
    txtLoadContent->text = progress.Line();
    uiSliderController->value = progress.Share();
    uiSliderControllerText->text = values::Fixed(progress.Share() * 100, 1) + "%";
}
