#include "resetnamecover.h"

#include "core/func.h"
#include "core/theworld.h"
#include "ui/common/tipport.h"

DESCRIBE(ResetNameCover, resetName, onClickRank, onClickSure, onClickCancel)

namespace {

Ref<ResetNameCover> running;
const bool known = OnFreshStart([] { running = nullptr; });

}

Ref<ResetNameCover> ResetNameCover::instance() { return running; }

void ResetNameCover::init()
{
    running = *this;
    Shown(false);
}

void ResetNameCover::OnDestroy()
{
    if (running == Ref<ResetNameCover>(*this))
        running = nullptr;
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

void ResetNameCover::onClickRank() { resetName->text = names->GetRankName(world.random.Below(9) < 5, world.random); }

void ResetNameCover::onClickSure()
{
    const std::string name = resetName->text;
    if (checkFilters(name) && CB)
        CB(name);
}

void ResetNameCover::onClickCancel()
{
    Shown(false);
    if (const auto then = std::exchange(cancelled_, nullptr))
        then();
}

/// Both may be wrong.
bool ResetNameCover::checkFilters(const std::string& name) const
{
    const int32_t length = Func::GetLength(name);
    const bool fits = length >= 4 && length <= 12, isForbidden = names->IsTextHasSensitiveKeyWord(name);
    if (!fits)
        TipPort::ViewSys("请输入4-12个字符！");
    if (isForbidden)
        TipPort::ViewSys("不能包含敏感词语，请重新输入！");
    return fits && !isForbidden;
}
