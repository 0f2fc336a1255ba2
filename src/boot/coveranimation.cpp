#include "coveranimation.h"

#include "assets/assetbundleupdate.h"
#include "assets/updatetestingui.h"
#include "core/theworld.h"
#include "cover.h"
#include "logoscript.h"
#include "platform/audio/mixer.h"
#include "platform/story/cutscene.h"
#include "sdk/vessikarsdk.h"

DESCRIBE(CoverAnimation, minWaitTime, maxTryTimes, audioClip, cutscene)

static const bool known = OnFreshStart([] { CoverAnimation::skipTime = 9999; });

void CoverAnimation::OnEnable() { UpdateTestingUI::hideLoad = true; }

void CoverAnimation::OnStart() { Start(Play()); }

Routine CoverAnimation::Play()
{
    co_await Seconds(minWaitTime);
    co_await Until([] { return Cover::CanPlay; });
    showError = UpdateTestingUI::showLoad || cutscene.empty();
    if (!showError) {
        const auto film = object->Add<story::Cutscene>();
        film->Play(cutscene);
        co_await Until([film] { return !film || !film->Playing(); });
    }
    LogoPlayComplete();
}

/// Until then errors are only a reason to try again.
void CoverAnimation::OnAfterFrame()
{
    const Ref<LogoScript> logoScript = LogoScript::instance();
    if (!logoScript || !VessikarSDK::inited || !Cover::CanPlay)
        return;
    if (!showError && logoScript->updateTesting && !logoScript->updateTesting->Error().empty())
        RestartUpdate();
    logoScript->DoUpdate(showError);
}

void CoverAnimation::RestartUpdate()
{
    if (tries_++ < maxTryTimes)
        LogoScript::instance()->ReConnect();
    else
        showError = true;
}

void CoverAnimation::LogoPlayComplete()
{
    if (!Cover::instance())
        return;
    if (!audioClip.empty())
        world.Get<audio::Mixer>().PlayList("PlaylistController", { audioClip });
    Cover::instance()->LogoPlaySceneAnim();
    Cover::instance()->LogoPlayComplete();
}
