#pragma once

#include "core/above/tipdialogvo.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class Dialog;
class ScrollView;

/// The base class of all windows with questions and notices. An answer closes the window first and then calls its callback, which can ask
/// the next question.
class QuestionWindow : public UIViewController<TipDialogVo> {
public:
    /// Asks a question or shows a notice. A question with a callback stays until it is answered, and later ones wait, so none is replaced
    /// under the player's finger. An equal question isn't shown twice: for a retry, one answer calls the callbacks of both.
    static void Ask(const std::string& view, Ptr<TipDialogVo> vo, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded = {});
    /// Closes a question that has become unnecessary, without an answer.
    static void Withdraw(const std::string& view, const std::string& content);
    /// Whether a question with this content is visible or waiting, and hasn't been answered yet.
    static bool IsAsked(const std::string& view, const std::string& content);

    // Handlers of the buttons.
    void OnEnter();
    void OnCancel();
    /// Handler of a tap beside the dialog.
    void onClickEmpty();
    void OnClickBack();
    void OnBackKey() override { OnClickBack(); }

protected:
    void OnBeforeShow() override;
    void UpdateUI() override;
    virtual void Answered() { }

private:
    void OnAfterHide() override { Gone(); }
    void OnDestroy() override;
    void Gone();
    bool CanClose() const { return data && data->isClickBackClose && !data->isAlwaysShow; }
    void Close(std::function<void()> then);
    void FillButtons();

    Ref<Dialog> window;
    Ref<ScrollView> scroll;
    Ref<Label> txtContent;
    Ref<Button> btnEnter, btnCancel, btnRichEnter;
    ClickGuard enter_, cancel_, empty_;
};

/// The window for questions of screens. It may have a checkbox.
class TipDialog : public QuestionWindow {
private:
    void UpdateUI() override;
    void Answered() override;

    Ref<Widget> toggleLine;
    Ref<Toggle> toggle;
    Ref<Label> txtToggle;
};

/// The window for errors and retries, in front of everything else.
class TipDialogTop : public QuestionWindow { };
