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

/// The bubble of the talk window: a speaker and a line.
class TalkPoPoCellV3 : public Box {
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
