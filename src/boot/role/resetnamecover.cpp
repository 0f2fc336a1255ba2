#include "boot/role/resetnamecover.h"

#include "platform/world.h"

DESCRIBE(ResetNameCover, resetName, onClickRank, onClickSure, onClickCancel)

namespace {

Ref<ResetNameCover> running;

}

Ref<ResetNameCover> ResetNameCover::instance() { return running; }

void ResetNameCover::init()
{
    running = *this;
    Shown(false);
}

void ResetNameCover::Open(std::function<void(const std::string&)> callback, std::function<void()> cancelled)
{
    running->CB = std::move(callback);
    running->cancelled_ = std::move(cancelled);
    running->Shown(true);
    if (!running->names)
        running->names.emplace();
    running->onClickRank();
}

/// Fills in a random name, which may be one for boys or for girls.
void ResetNameCover::onClickRank() { resetName->text = names->GetRankName(world.random.Below(9) < 5, world.random); }

void ResetNameCover::onClickSure()
{
    const std::string name = resetName->text;
    if (names->checkFilters(name) && CB)
        CB(name);
}

void ResetNameCover::onClickCancel()
{
    Shown(false);
    if (const auto then = std::exchange(cancelled_, nullptr))
        then();
}
