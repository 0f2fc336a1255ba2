#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/dialogs/tipdialogvo.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class Dialog;
class ScrollView;

/// What all questions and notices have in common. An answer closes the window first and then does its work, so that it
/// can ask the next question.
class QuestionWindow : public UIViewController<TipDialogVo> {
public:
    /// One that does something when it is answered is answered before the next comes, so none is swapped under the
    /// player's finger. The same one comes once; who wants to retry the same thing shares the answer.
    static void Ask(const std::string& view, Ptr<TipDialogVo> vo, Ref<GameObject> parent, std::function<void(Ref<GameObject>)> loaded = {});
    /// Closes a question that has settled itself, without an answer.
    static void Withdraw(const std::string& view, const std::string& content);
    /// Whether such a question shows or waits, and isn't answered yet.
    static bool IsAsked(const std::string& view, const std::string& content);

    // Pressed by the player.
    void OnEnter();
    void OnCancel();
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

/// The questions of screens. They may have a line to tick.
class TipDialog : public QuestionWindow {
private:
    void UpdateUI() override;
    void Answered() override;

    Ref<Widget> toggleLine;
    Ref<Toggle> toggle;
    Ref<Label> txtToggle;
};

/// Errors and retries, above everything else.
class TipDialogTop : public QuestionWindow { };
