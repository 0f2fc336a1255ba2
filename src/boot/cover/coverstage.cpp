#include "boot/cover/coverstage.h"

#include "core/gameconfig.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(CoverTimelineController, timeline, animators)
DESCRIBE(CoverHandle, title)
DESCRIBE(CoverSceneAnimation, cover, OnComplete)

void CoverTimelineController::OnCreate()
{
    playableDirector = object->Add<story::Cutscene>();
    for (const auto& animator : animators)
        animatorControllerDict[animator->Id()] = animator->Controller();
    TakeControllers();
}

/// Disables the animators' own controllers, so that the timeline can control the animators.
void CoverTimelineController::TakeControllers()
{
    for (const auto& animator : animators)
        animator->Controller("");
}

void CoverTimelineController::Play()
{
    TakeControllers();
    playableDirector->Play(timeline, [self = Ref<CoverTimelineController>(*this)](auto) {
        if (self)
            self->PauseAndPlay();
    });
}

void CoverTimelineController::PauseAndPlay()
{
    playableDirector->Pause();
    for (const auto& animator : animators)
        animator->Controller(animatorControllerDict.at(animator->Id()));
}

/// Hides the title while the notice covers it, because the notice is narrower.
void CoverHandle::OnFrame()
{
    const bool isShown = GameConfig::playCoverLogo && !UIViewManager::HasPanelActiv("Notice");
    if (title->object->Active() != isShown)
        title->Shown(isShown);
}
