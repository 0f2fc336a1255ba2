#include "ui/common/dialogs/talkbubble.h"

#include "platform/values/lists.h"
#include "platform/world.h"

DESCRIBE(RunTalkDialog, txt_talk, delayTime, Reveal)
DESCRIBE(TalkPoPoCellV3, txt_Name, txt_Talk, jianTouTip)
DESCRIBE(TalkPoPoCellV2, nameObjMe, nameObjNpc, jianTouTip, txt_NameMe, txt_NameNpc, txt_Talk)
DESCRIBE(TalkPoPoV2, cellRes)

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

/// If the dialog was hidden when it got its text, writes the present page from its beginning.
void RunTalkDialog::OnEnable()
{
    if (enableStar)
        Init();
}

/// Begins to write, and accepts clicks from now on.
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

/// Shows the next word of the page. After the last word of the last page, calls `finishAction`.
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

// ---- Bubbles ----

/// Changes the opacity evenly within this time. `isAlphaEnd` is false until that is done.
void MovingBubble::AlphTo(float from, float to, float time)
{
    isAlphaEnd = false;
    alpha = from;
    world.tweens.To(*this, &Widget::alpha, to, time).With(Ease::Linear).Then(*this, [this] { isAlphaEnd = true; });
}

void MovingBubble::HideMoveTo(float x, float y, float time)
{
    AlphTo(alpha, 0, time);
    moveTo(shift, { x, y }, time);
}

void MovingBubble::moveTo(glm::vec2 start, glm::vec2 end, float time, float delay)
{
    Shown(true);
    shift = start;
    world.tweens.To(*this, &Widget::shift, end, time).Delay(delay).Then(*this, [this] {
        if (moveEndCB)
            moveEndCB();
    });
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

/// Writes the line that was set, or clears the bubble if there is none.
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

void TalkPoPoCellV2::OnCreate()
{
    runTalk = object->Add<RunTalkDialog>();
    runTalk->txt_talk = txt_Talk;
    resetAll();
    for (const auto& part : { nameObjMe, nameObjNpc, jianTouTip })
        part->Shown(false);
}

void TalkPoPoCellV2::resetAll() { txt_NameMe->text = txt_NameNpc->text = txt_Talk->text = ""; }

void TalkPoPoCellV2::setText(std::string name, std::string text, bool isLeft, std::function<void()> talkEndCB)
{
    if (text.empty())
        return resetAll();
    isTalkEnd = false;
    nameObjMe->Shown(isLeft);
    nameObjNpc->Shown(!isLeft);
    (isLeft ? txt_NameMe : txt_NameNpc)->text = std::move(name);
    runTalk->setData({ std::move(text) }, [this, talkEndCB = std::move(talkEndCB)] {
        isTalkEnd = true;
        jianTouTip->Shown(true);
        if (talkEndCB)
            talkEndCB();
    });
}

void TalkPoPoCellV2::Show(float time)
{
    jianTouTip->Shown(false);
    MovingBubble::Show(time);
}

void TalkPoPoCellV2::HideMoveTo(float x, float y, float time)
{
    jianTouTip->Shown(false);
    MovingBubble::HideMoveTo(x, y, time);
}

bool TalkPoPoV2::isCandNext()
{
    const bool isComplete = cellRes->isCanNext();
    if (!isComplete && cellRes->IsAlphaEnd())
        OnClickNext();
    return isComplete;
}
