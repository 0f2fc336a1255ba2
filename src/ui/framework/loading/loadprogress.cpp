#include "ui/framework/loading/loadprogress.h"

#include "core/log.h"

DESCRIBE(Quorl2::Walk::LoadProgress)

void Quorl2::Walk::LoadProgress::OnFrame()
{
    if (!operation.IsDone())
        spdlog::debug("load percent {}", operation.Progress());
}
