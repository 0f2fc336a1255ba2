#include "boot/cover/coveranimation.h"

#include "assets/update/assetbundleupdate.h"
#include "assets/update/updatetestingui.h"
#include "boot/cover/cover.h"
#include "boot/cover/logoscript.h"
#include "core/constutility.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/options/gamesetting.h"
#include "data/options/port.h"
#include "presentation/sound/soundmanager.h"
#include "sdk/vessikarsdk.h"

DESCRIBE(CoverAnimation, minWaitTime, maxTryTimes, audioClip, cutscene, currentMD5)

static const bool registered = OnFreshStart([] { CoverAnimation::skipTime = 9999; });

void CoverAnimation::OnEnable() { UpdateTestingUI::hideLoad = true; }

void CoverAnimation::OnStart() { Start(Play()); }

/// Plays the film before the login screen, unless there is none or `showLoad` is set. Then shows the login screen.
Routine CoverAnimation::Play()
{
    co_await Seconds(minWaitTime);
    co_await Until([] { return Cover::CanPlay; });
    // The version check may have failed because the servers were still starting, so it is repeated.
    if (const Ref<LogoScript> logo = LogoScript::instance(); logo && logo->updateTesting && !logo->updateTesting->Error().empty())
        logo->ReConnect();
    if (!UpdateTestingUI::showLoad && !cutscene.empty()) {
        film_ = object->Add<story::Cutscene>();
        film_->Play(cutscene);
        LogoScript::OnDownloadCompleted().Add(*this, &CoverAnimation::OnDownloadCompleted);
        const RoutineHandle offer = Start(OfferSkip());
        co_await Until([film = film_] { return !film || !film->Playing(); });
        offer.Stop();
    }
    LogoPlayComplete();
}

/// Shows the button that skips the animation as soon as the assets are ready, or when the update takes too long.
Routine CoverAnimation::OfferSkip()
{
    const auto isReady = [own = currentMD5] {
        const bool isOwn = !own.empty() && own == AssetBundleUpdate::assetBundleManifestMD5;
        return isOwn || (LogoScript::instance() && LogoScript::instance()->isOK);
    };
    co_await Until([=] { return isReady() || (AssetBundleUpdate::IsInitialize && VessikarSDK::inited); });
    const double latest = world.clock.RealNow() + skipTime;
    co_await Until([=, &clock = world.clock] { return isReady() || clock.RealNow() >= latest; });
    OnDownloadCompleted();
}

/// Called when the assets are ready, or when the player has waited long enough for them. The animation can be skipped now.
void CoverAnimation::OnDownloadCompleted()
{
    Prefs().Set(ConstUtility::PLAYERPREFS_BUNDLEINIT, json::value_from(AssetBundleUpdate::assetBundleManifestMD5));
    if (Cover::instance() && film_ && film_->Playing())
        Cover::instance()->ShowSkip(true);
}

void CoverAnimation::Skip()
{
    if (film_)
        film_->Skip();
}

/// Continues the update in each frame until the logo's animation is over; LogoScript does so afterwards. The first errors only restart the
/// update, and are shown after several attempts.
void CoverAnimation::OnAfterFrame()
{
    const Ref<LogoScript> logoScript = LogoScript::instance();
    if (!logoScript || !VessikarSDK::inited || !Cover::CanPlay || Cover::isLogoPlayed)
        return;
    const bool isBeginning = film_ && !AssetBundleUpdate::IsInitialize;
    if (isBeginning && !showError && logoScript->updateTesting && !logoScript->updateTesting->Error().empty())
        RestartUpdate();
    logoScript->DoUpdate(showError);
}

/// Starts the update again after an error. After several attempts, errors are shown to the player instead.
void CoverAnimation::RestartUpdate()
{
    if (tries_++ >= maxTryTimes) {
        showError = true;
        return;
    }
    LogoScript::instance()->ReConnect();
    UpdateTestingUI::hideLoad = true;
}

/// Called when the logo's animation is over or was skipped. Begins the music and shows the start screen.
void CoverAnimation::LogoPlayComplete()
{
    if (!Cover::instance())
        return;
    M::Settings::GameSetting::InitAudio();
    OptionBLL::HearCover();
    M::Common::SoundManager::I()->PlayKeyList({ audioClip });
    Cover::instance()->LogoPlaySceneAnim();
    Cover::instance()->LogoPlayComplete();
}
