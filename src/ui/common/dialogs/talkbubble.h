#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// Writes pages of text into a label, one after the other and word by word.
class RunTalkDialog : public Component {
public:
    /// `finish` is called once the last page is complete. Nothing begins before the dialog is shown.
    void setData(std::vector<std::string> talks, std::function<void()> finish);
    /// Completes the page, or goes on to the next one.
    void OnClickNext();

    Ref<Label> txt_talk;
    float delayTime = 0.03f; // seconds between two words

private:
    void OnEnable() override;
    void Init();
    void ShowText();
    void Reveal();

    std::vector<std::string> dialogs, words_; // the pages, and what is left of the present one
    std::string text_; // so far
    size_t dialogIndex = 0, shown_ = 0;
    std::function<void()> finishAction;
    bool canClick = false, enableStar = false, isRunning_ = false;
};

/// A bubble that fades in, and goes away while it moves.
class MovingBubble : public Box {
public:
    virtual void Show(float time) { AlphTo(0, 1, time); }
    virtual void HideMoveTo(float x, float y, float time);
    /// From one place to another, both as distances from where the layout puts it.
    void moveTo(glm::vec2 start, glm::vec2 end, float time, float delay = 0);

    std::function<void()> moveEndCB;

protected:
    void AlphTo(float from, float to, float time);

    bool isAlphaEnd = true;
};

/// The bubble of the talk window: a speaker and a line.
class TalkPoPoCellV3 : public MovingBubble {
public:
    void setText(std::string name, std::string text);
    /// Whether the line is complete.
    bool isCanNext() const { return isTalkEnd; }
    void OnClickNext() { runTalk->OnClickNext(); }
    void resetAll();

private:
    void OnCreate() override;
    void OnStart() override;
    void updataUI();

    Ref<Label> txt_Name, txt_Talk;
    Ref<Widget> jianTouTip; // shows that there is more
    Ref<RunTalkDialog> runTalk;
    std::string str, strName;
    bool isTalkEnd = true, isFirstStart = true;
};

/// A bubble with a plate for the name on either side: the player's, and that of the other one.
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

/// A talk of two in one bubble.
class TalkPoPoV2 : public Box {
public:
    void addOneData(bool isLeft, const std::string& name, const std::string& text) { cellRes->setText(name, text, isLeft); }
    /// Whether the line is complete. If not, it is completed, unless the bubble has only begun to appear.
    bool isCandNext();
    void OnClickNext() { cellRes->OnClickNext(); }
    void resetAll() { cellRes->resetAll(); }

private:
    Ref<TalkPoPoCellV2> cellRes;
};
