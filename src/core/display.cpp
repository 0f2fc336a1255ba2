#include "core/display.h"

#include "platform/stage/stage.h"

stage::StageSettings Display::ForStage() const
{
    return {
        .samples = multisamples, .shadow = shadows ? 2048 : 0, .lines = postProcessing, .scale = resolutionScale, .glow = bloom, .fog = fog
    };
}
