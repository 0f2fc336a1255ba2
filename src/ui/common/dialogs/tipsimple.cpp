/*
 * Keeps one dialog in `standing`, made on demand under canvasTop and refilled by later calls. The
 * two panels below hold no dialog; they pack their callbacks into a TipDialogVo for TipPort.
 */
#include "ui/common/dialogs/tipsimple.h"

#include "core/theworld.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(TipSimple, scroll, txtContent, btnCancel, OnCancel)

namespace {

constexpr float tallest = 480;

Ref<TipSimple> standing;

}

void TipSimple::Reset(TipSimpleVo vo)
{
    const Ref<GameObject> place = TheWorld().Find("canvasTop");
    if (!standing && place)
        standing = templates.Make<TipSimple>("TipSimple", *place->transform);
    if (!standing)
        return;
    standing->txtContent->text = vo.content;
    // A wanted height of 200 gives 206; from 474 on, the box stays at 480.
    standing->scroll->h = std::min(standing->txtContent->Wanted().y + 6, tallest);
    standing->btnCancel->Shown(!vo.isHidCancel);
    // Replaces the callback of an earlier text that is still showing, which then never runs.
    standing->onCancel_ = std::move(vo.onCancel);
}

void TipSimple::Cancel()
{
    if (standing)
        standing->OnCancel();
}

void TipSimple::UnActive()
{
    if (standing)
        standing->object->Destroy(When::Now);
}

void TipSimple::OnCancel()
{
    // Taken out before UnActive destroys this object, so the callback can run afterwards and may
    // call Reset again.
    const auto then = std::exchange(onCancel_, nullptr);
    UnActive();
    if (then)
        then();
}

void TipPanel::showTip(const std::string& info, std::function<void()> func, bool isShowBtn)
{
    TipDialogVo vo { .content = info, .isAnswer = isShowBtn, .isHidCancel = true, .onEnter = func, .onCancel = func };
    TipPort::ViewDialogTop(std::move(vo));
}

void TipConfirmPanel::showTip(const std::string& info, std::function<void(bool)> confirmFunc)
{
    // Without a `confirmFunc`, either answer is dropped.
    const auto answer = [confirmFunc](bool isYes) {
        if (confirmFunc)
            confirmFunc(isYes);
    };
    TipDialogVo vo { .content = info, .isAnswer = true, .onEnter = [answer] { answer(true); }, .onCancel = [answer] { answer(false); } };
    TipPort::ViewDialogTop(std::move(vo));
}
