#include "ui/common/dialogs/tipdialog.h"

#include "core/languagecoverdata.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "game/uiviewname.h"
#include "platform/guard.h"
#include "platform/ui/list.h"
#include "platform/world.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/widgets/dialog.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <deque>

DESCRIBE(QuestionWindow, window, scroll, txtContent, btnEnter, btnCancel, btnRichEnter, OnEnter, OnCancel, onClickEmpty)
DESCRIBE(TipDialog, toggleLine, toggle, txtToggle)
DESCRIBE(TipDialogTop)

namespace {

/// Returns the caller's text, or else the game's, or else that of the start screen, which is available before any table is loaded.
std::string FirstOf(const std::string& given, int32_t gameText, int32_t coverText)
{
    if (!given.empty())
        return given;
    const std::string text = M::Language::DebugGet(gameText);
    return text.empty() ? LanguageCoverData::GetCover(coverText) : text;
}

struct Question {
    Ptr<TipDialogVo> vo;
    Ref<GameObject> parent;
    std::function<void(Ref<GameObject>)> loaded;
};

/// The questions that one of the two windows shows one after the other. The first one is visible.
struct Waiting {
    std::deque<Question> questions;
    Ptr<TipDialogVo> closing; // the question that was answered while its window is still closing
};

std::map<std::string, Waiting> asked; // by the name of the view
const bool isFresh = OnFreshStart([] { asked.clear(); });
const bool forgets = DataPort::AtReset([] { asked[UIViewName::TIP_DIALOG] = {}; }); // the questions belonged to another account

constexpr float tallest = 380;

/// Combines the callbacks of equal questions, so that one press answers both. Two screens that couldn't be loaded ask the same, for
/// example.
void Join(std::function<void()>& answer, std::function<void()> another)
{
    if (!answer || !another)
        return void(answer = answer ? answer : std::move(another));
    answer = [first = std::move(answer), second = std::move(another)] {
        Guard(static_cast<Object*>(nullptr), "an answer", first);
        second();
    };
}

/// Returns whether somebody waits for the answer, so that a later question mustn't replace this one.
bool MustBeAnswered(const TipDialogVo& vo) { return (vo.onEnter || vo.onCancel || vo.onCancelEmpty) && !vo.isAlwaysShow; }
/// Returns whether "OK" is the only button of a question, as in those after a failure.
bool IsRetry(const TipDialogVo& vo) { return vo.isAnswer && vo.isHidCancel; }

void ShowFirst(const std::string& view)
{
    Question& first = asked[view].questions.front();
    OpenTip(view, first.vo, first.parent, std::exchange(first.loaded, {}));
}

/// Removes questions that nobody can answer any more, because their window or scene is gone.
void ForgetLost(const std::string& view)
{
    auto& questions = asked[view].questions;
    if (!UIViewManager::FindPanel(view) && !UIViewLoader::IsLoading(view))
        questions.clear();
    std::erase_if(questions, [](const Question& each) { return !each.parent; });
}

}

void QuestionWindow::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    window->scale = glm::vec2(0.86f);
    world.tweens.To(*window, &Widget::scale, glm::vec2(1), 0.25).With(Ease::BackOut).Real();
}

void QuestionWindow::UpdateUI()
{
    window->title = FirstOf(data->title, 35, 93); // the title is usually "Notice"
    txtContent->text = data->content;
    txtContent->align = data->align;
    scroll->Offset(0);
    scroll->h = std::min(txtContent->Wanted().y + 6, tallest); // limited, so that the buttons below a long text stay on the screen
    FillButtons();
}

/// Shows the buttons that this kind of question needs: a notice has only "cancel", and a purchase has a button with its price.
void QuestionWindow::FillButtons()
{
    const bool isRich = data->type == TipDialogVoType::RICH;
    btnEnter->Shown(data->isAnswer && !isRich && !data->isAlwaysShow);
    btnCancel->Shown(!data->isHidCancel && !data->isAlwaysShow);
    btnRichEnter->Shown(isRich && !data->isAlwaysShow);
    btnEnter->text = FirstOf(data->enterBtnName, 1, 94); // usually "OK"
    btnCancel->text = FirstOf(data->cancelBtnName, 2, 95); // usually "Close"
    btnRichEnter->text = data->num.empty() ? data->enterContent : data->num + "  " + data->enterContent;
    btnRichEnter->icon = data->icon.empty() ? "" : DataPort::func->MoneyIcon(data->icon);
}

/// Closes the window, and calls the callback of the answer.
void QuestionWindow::Close(std::function<void()> then)
{
    asked[object->name].closing = data;
    UIViewSwitcher::SetState(object->name, ViewState::Hide);
    if (then)
        then();
}

void QuestionWindow::OnEnter()
{
    if (!data || !enter_.Takes() || data->isAlwaysShow)
        return;
    Answered();
    Close(data->onEnter);
}

void QuestionWindow::OnCancel()
{
    if (data && cancel_.Takes() && !data->isAlwaysShow)
        Close(data->onCancel);
}

void QuestionWindow::onClickEmpty()
{
    if (!empty_.Takes() || !CanClose())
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
    txtToggle->text = data->toggleStr.empty() ? M::Language::DebugGet(12009) : data->toggleStr; // "Don't ask again today"
    toggle->On(data->toggleIsOn);
}

/// Reports whether the checkbox is checked.
void TipDialog::Answered()
{
    if (data->isShowToggle && data->toggleChange)
        data->toggleChange(toggle->On());
}

void QuestionWindow::Ask(const std::string& view, Ptr<TipDialogVo> vo, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded)
{
    if (!parent)
        return; // battle servers have no screen
    ForgetLost(view);
    auto& [questions, closing] = asked[view];
    // A retry may fail at once and ask the same again, while the window of the answered question is still fading.
    const auto same = std::ranges::find_if(questions,
        [&](const Question& each) { return each.vo != closing && each.vo->content == vo->content && each.vo->isAnswer == vo->isAnswer; });
    if (same != questions.end() && IsRetry(*vo))
        return Join(same->vo->onEnter, vo->onEnter);
    if (same != questions.end()) {
        same->vo = std::move(vo); // the player has pressed the same button twice, so the new question replaces the old one
        return same == questions.begin() ? ShowFirst(view) : void();
    }
    const bool isReplaced = !questions.empty() && !MustBeAnswered(*questions.front().vo);
    if (isReplaced)
        questions.pop_front();
    // the callback of an answer may ask a question, which then comes next
    const bool isNext = !questions.empty() && questions.front().vo == closing;
    questions.insert(isNext ? questions.begin() + 1 : questions.end(), { std::move(vo), parent, std::move(loaded) });
    if (questions.size() == 1 || isReplaced)
        ShowFirst(view);
}

bool QuestionWindow::IsAsked(const std::string& view, const std::string& content)
{
    ForgetLost(view);
    const auto& [questions, closing] = asked[view];
    return std::ranges::any_of(questions, [&](const Question& each) { return each.vo != closing && each.vo->content == content; });
}

void QuestionWindow::Withdraw(const std::string& view, const std::string& content)
{
    auto& [questions, closing] = asked[view];
    const auto found
        = std::ranges::find_if(questions, [&](const Question& each) { return each.vo != closing && each.vo->content == content; });
    if (found == questions.end())
        return;
    if (found != questions.begin())
        return void(questions.erase(found));
    closing = found->vo;
    UIViewSwitcher::SetState(view, ViewState::Hide);
}

/// If the scene destroys the window, drops all questions of that scene: a question from the town must not appear over a battle.
void QuestionWindow::OnDestroy()
{
    if (view && view->viewState == ViewState::Show)
        asked[object->name] = {};
    Gone();
}

/// Called when the window closes, by an answer or together with its scene. Shows the next question, if there is one.
void QuestionWindow::Gone()
{
    auto& [questions, closing] = asked[object->name];
    if (closing == data)
        closing = nullptr;
    if (questions.empty() || questions.front().vo != data)
        return;
    questions.pop_front();
    std::erase_if(questions, [](const Question& each) { return !each.parent; });
    if (!questions.empty() && HasWorld())
        ShowFirst(object->name);
}
