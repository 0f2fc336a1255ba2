#pragma once

#include "platform/story/story.h"
#include "platform/ui/widgets.h"

class TalkPoPoCellV3;

/// Shows conversations: a panel with who speaks and what they say, or the answers to choose from. A tap goes on.
class PlotTalk : public Box {
public:
    /// Shows what somebody says. Without a `face`, the panel has no picture.
    void Say(const std::string& who, const std::string& face, const std::string& text);
    void Ask(const std::vector<std::string>& answers);

private:
    void OnStart() override;
    void OnKey(Key key);
    void OnClickNext();
    void OnClickAnswer(int32_t index);

    Ref<TalkPoPoCellV3> bubble;
    Ref<Widget> choices, portrait;
    Ref<Image> face;
    std::vector<Ref<Button>> answers;
};

/// A few words over somebody's head, for as long as it takes to read them.
class BarkBubble : public Box {
public:
    void Say(Ref<GameObject> speaker, const std::string& text);

private:
    void OnAfterFrame() override;
    void OnFightEnd() { until_ = 0; } // it would lie over the result
    void Over();
    bool LiesOverAnother();

    Ref<Label> words;
    Ref<GameObject> speaker_;
    double until_ = 0;
};

/// What the story's teller shows on the screen.
class StoryDisplay : public Component, public story::TalkDisplay {
public:
    void OnLine(const std::string& who, const std::string& text) override;
    void OnChoices(const std::vector<std::string>& choices) override;
    void OnOver() override;
    void OnBark(Ref<GameObject> speaker, const std::string& text) override;

private:
    Ref<PlotTalk> Window();

    Ref<PlotTalk> window_;
};

/// Shows one conversation over the heads of those who take part, called by the names of their objects. Nobody has to tap, and there are no
/// choices.
class BubbleDisplay : public StoryDisplay {
public:
    void OnLine(const std::string& who, const std::string& text) override;
    void OnChoices(const std::vector<std::string>&) override { GoOn(); }
    void OnOver() override;

private:
    void OnCreate() override;
    void OnBarkOver(story::Roles who);
    void GoOn();

    Ref<GameObject> speaker_;
    bool isSaying_ = false;
};
