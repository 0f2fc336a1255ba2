#include "tipdialog.h"

#include "core/singleton.h"
#include "core/theworld.h"
#include "data/tables/language.h"
#include "data/tables/languagecoverdata.h"
#include "platform/ui/list.h"
#include "platform/world.h"
#include "tipwindows.h"
#include "ui/framework/uiviewname.h"
#include "ui/framework/uiviewswitcher.h"

DESCRIBE(QuestionWindow, window, scroll, txtTitle, txtContent, btnEnter, btnCancel, btnRichEnter, OnEnter, OnCancel, onClickEmpty)
DESCRIBE(TipDialog, toggleLine, toggle, txtToggle)
DESCRIBE(TipDialogTop)

namespace {

/// What the caller says, else the game's text, else that of the start scene, which is there before all others.
std::string FirstOf(const std::string& given, int32_t gameText, int32_t coverText)
{
    if (!given.empty())
        return given;
    const std::string text = M::Language::DebugGet(gameText);
    return text.empty() ? LanguageCoverData::GetCover(coverText) : text;
}

std::deque<Ptr<TipDialogVo>> questions; // the first one is shown
Ptr<TipDialogVo> closing;                 // answered, but still on its way out
const bool isFresh = OnFreshStart([] {
    questions.clear();
    closing = nullptr;
});

constexpr float tallest = 380;

bool MustBeAnswered(const TipDialogVo& vo) { return (vo.onEnter || vo.onCancel) && !vo.isAlwaysShow; }

void ShowFirst() { OpenTip(UIViewName::TIP_DIALOGTOP, questions.front(), TheWorld().Find("canvasTop")); }

}

bool QuestionWindow::Press::IsTaken()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now - at_ < 2 && at_ != 0)
        return true;
    at_ = now;
    return false;
}

void QuestionWindow::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    window->scale = glm::vec2(0.86f);
    world.tweens.To(*window, &Widget::scale, glm::vec2(1), 0.25).With(Ease::BackOut).Real();
}

void QuestionWindow::UpdateUI()
{
    txtTitle->text = FirstOf(data->title, 35, 93);
    txtContent->text = data->content;
    txtContent->align = data->align;
    scroll->Offset(0);
    scroll->h = std::min(txtContent->Wanted().y + 6, tallest); // however long the text is, the buttons can be reached
    FillButtons();
}

void QuestionWindow::FillButtons()
{
    const bool isRich = data->type == TipDialogVoType::RICH;
    btnEnter->Shown(data->isAnswer && !isRich && !data->isAlwaysShow);
    btnCancel->Shown(!data->isHidCancel && !data->isAlwaysShow);
    btnRichEnter->Shown(isRich && !data->isAlwaysShow);
    btnEnter->text = FirstOf(data->enterBtnName, 1, 94);
    const bool isNotice = !data->isAnswer && !isRich; // there is nothing to cancel
    btnCancel->text = isNotice ? FirstOf(data->cancelBtnName, 1, 94) : FirstOf(data->cancelBtnName, 2, 95);
    btnRichEnter->text = data->num.empty() ? data->enterContent : data->num + "  " + data->enterContent;
    btnRichEnter->icon = data->icon;
}

void QuestionWindow::Close(std::function<void()> then)
{
    Leaves();
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (then)
        then();
}

void QuestionWindow::OnEnter()
{
    if (!data || enter_.IsTaken() || data->isAlwaysShow)
        return;
    Answered();
    Close(data->onEnter);
}

void QuestionWindow::OnCancel()
{
    if (data && !cancel_.IsTaken() && !data->isAlwaysShow)
        Close(data->onCancel);
}

void QuestionWindow::onClickEmpty()
{
    if (empty_.IsTaken() || !CanClose())
        return;
    if (data->onCancelEmpty)
        Close(data->onCancelEmpty);
    else
        OnCancel();
}

void QuestionWindow::OnClickBack()
{
    if (CanClose())
        OnCancel();
}

void TipDialog::UpdateUI()
{
    QuestionWindow::UpdateUI();
    toggleLine->Shown(data->isShowToggle);
    txtToggle->text = data->toggleStr.empty() ? M::Language::DebugGet(12009) : data->toggleStr;
    toggle->On(data->toggleIsOn);
}

void TipDialog::Answered()
{
    if (data->isShowToggle && data->toggleChange)
        data->toggleChange(toggle->On());
}

void TipDialogTop::Ask(Ptr<TipDialogVo> vo)
{
    if (!TheWorld().Find("canvasTop"))
        return;
    // A retry that fails at once asks the same again while its answered question still fades.
    const auto isSame = [&](const auto& each) { return each != closing && each->content == vo->content && MustBeAnswered(*each); };
    if (std::ranges::any_of(questions, isSame))
        return;
    if (!questions.empty() && !MustBeAnswered(*questions.front()))
        questions.pop_front();
    questions.push_back(vo);
    if (questions.size() == 1)
        ShowFirst();
}

void TipDialogTop::Leaves() { closing = data; }

/// By an answer, or together with everything around it.
void TipDialogTop::Gone()
{
    if (closing == data)
        closing = nullptr;
    if (questions.empty() || questions.front() != data)
        return;
    questions.pop_front();
    if (!questions.empty() && HasWorld())
        ShowFirst();
}
