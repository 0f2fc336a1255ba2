#include "ui/common/dialogs/talkbubble.h"

#include "platform/values/lists.h"

DESCRIBE(RunTalkDialog, txt_talk, delayTime, Reveal)
DESCRIBE(TalkPoPoCellV3, txt_Name, txt_Talk, jianTouTip)

void RunTalkDialog::setData(std::vector<std::string> talks, std::function<void()> finish)
{
    CancelLater("Reveal");
    isRunning_ = canClick = false;
    finishAction = std::move(finish);
    dialogIndex = 0;
    dialogs = std::move(talks);
    enableStar = !object->ActiveInScene();
    if (!enableStar)
        Init();
}

/// Shown again, it begins the page again.
void RunTalkDialog::OnEnable()
{
    if (enableStar)
        Init();
}

void RunTalkDialog::Init()
{
    if (dialogIndex >= dialogs.size())
        return;
    canClick = true;
    ShowText();
}

void RunTalkDialog::ShowText()
{
    words_ = values::Split(dialogs[dialogIndex], ' ');
    shown_ = 0;
    text_.clear();
    txt_talk->text = "";
    isRunning_ = true;
    CancelLater("Reveal");
    Repeat(delayTime, delayTime, "Reveal");
}

void RunTalkDialog::Reveal()
{
    if (shown_ < words_.size()) {
        text_ += words_[shown_++] + " ";
        txt_talk->text = text_;
        return;
    }
    CancelLater("Reveal");
    isRunning_ = false;
    if (dialogIndex + 1 < dialogs.size())
        return;
    canClick = false;
    if (finishAction)
        finishAction();
}

void RunTalkDialog::OnClickNext()
{
    if (!canClick)
        return;
    if (isRunning_) {
        while (isRunning_)
            Reveal();
        return;
    }
    if (++dialogIndex < dialogs.size())
        ShowText();
    else if (finishAction)
        finishAction();
}

void TalkPoPoCellV3::OnCreate()
{
    runTalk = object->Add<RunTalkDialog>();
    runTalk->txt_talk = txt_Talk;
}

void TalkPoPoCellV3::OnStart()
{
    if (std::exchange(isFirstStart, false))
        updataUI();
}

void TalkPoPoCellV3::setText(std::string name, std::string text)
{
    strName = std::move(name);
    str = std::move(text);
    if (!isFirstStart)
        updataUI();
}

void TalkPoPoCellV3::resetAll()
{
    txt_Name->text = txt_Talk->text = "";
    isTalkEnd = true;
}

void TalkPoPoCellV3::updataUI()
{
    jianTouTip->Shown(false);
    if (str.empty()) {
        txt_Name->text = txt_Talk->text = "";
        return;
    }
    isTalkEnd = false;
    txt_Name->text = strName;
    runTalk->setData({ str }, [this] {
        isTalkEnd = true;
        jianTouTip->Shown(true);
    });
}
