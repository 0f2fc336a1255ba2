#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// Writes pages of text into a label, one page after the other and word by word.
class RunTalkDialog : public Component {
public:
    /// Writes these pages, at once or, if the dialog is hidden, when it is shown. Calls `finish` once the last page is complete.
    void setData(std::vector<std::string> talks, std::function<void()> finish);
    /// Completes the present page. If it is complete already, begins the next one.
    void OnClickNext();

    Ref<Label> txt_talk;
    float delayTime = 0.03f; // seconds between two words

private:
    void OnEnable() override;
    void Init();
    void ShowText();
    void Reveal();

    std::vector<std::string> dialogs, words_; // all pages, and the remaining words of the present one
    std::string text_; // the visible text of the present page
    size_t dialogIndex = 0, shown_ = 0;
    std::function<void()> finishAction;
    /// Whether a click is accepted, whether the text starts when the dialog is shown, and whether words are being written.
    bool canClick = false, enableStar = false, isRunning_ = false;
};

/// A speech bubble that can fade in, and fade out while it moves.
class MovingBubble : public Box {
public:
    virtual void Show(float time) { AlphTo(0, 1, time); }
    virtual void HideMoveTo(float x, float y, float time);
    /// Moves the bubble from one place to another. Both are distances from its place in the layout.
    void moveTo(glm::vec2 start, glm::vec2 end, float time, float delay = 0);

    std::function<void()> moveEndCB;

protected:
    void AlphTo(float from, float to, float time);

    bool isAlphaEnd = true;
};

/// The speech bubble of the talk window, with the speaker's name and one line.
class TalkPoPoCellV3 : public MovingBubble {
public:
    void setText(std::string name, std::string text);
    /// Whether the line is completely visible.
    bool isCanNext() const { return isTalkEnd; }
    void OnClickNext() { runTalk->OnClickNext(); }
    void resetAll();

private:
    void OnCreate() override;
    void OnStart() override;
    void updataUI();

    Ref<Label> txt_Name, txt_Talk;
    Ref<Widget> jianTouTip; // an arrow that says that there is more
    Ref<RunTalkDialog> runTalk;
    std::string str, strName;
    bool isTalkEnd = true, isFirstStart = true;
};

/// A speech bubble for two speakers. The player's name appears on the left side, the other one's on the right.
class TalkPoPoCellV2 : public MovingBubble {
public:
    void setText(std::string name, std::string text, bool isLeft, std::function<void()> talkEndCB = {});
    bool isCanNext() const { return isTalkEnd; }
    bool IsAlphaEnd() const { return isAlphaEnd; }
    void OnClickNext() { runTalk->OnClickNext(); }
    void resetAll();
    void Show(float time) override;
    void HideMoveTo(float x, float y, float time) override;

private:
    void OnCreate() override;
    void OnStart() override { Show(0.4f); }

    Ref<Widget> nameObjMe, nameObjNpc, jianTouTip;
    Ref<Label> txt_NameMe, txt_NameNpc, txt_Talk;
    Ref<RunTalkDialog> runTalk;
    bool isTalkEnd = true;
};

/// A conversation of two speakers in one bubble.
class TalkPoPoV2 : public Box {
public:
    void addOneData(bool isLeft, const std::string& name, const std::string& text) { cellRes->setText(name, text, isLeft); }
    /// Returns whether the line is completely visible. If not, the line is completed, unless the bubble is still fading in.
    bool isCandNext();
    void OnClickNext() { cellRes->OnClickNext(); }
    void resetAll() { cellRes->resetAll(); }

private:
    Ref<TalkPoPoCellV2> cellRes;
};
