#pragma once

#include "platform/story/story.h"
#include "platform/ui/widgets.h"

class TalkPoPoCellV3;
namespace stage {
struct Camera;
}

/// The window for conversations. It shows the speaker and a line, or answers from which the player chooses. A tap continues the
/// conversation.
class PlotTalk : public Box {
public:
    /// Shows a line. `face` is the speaker's portrait; if it is empty, none is shown.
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

/// A speech bubble above a character's head. It disappears when the player has had time to read it.
class BarkBubble : public Box {
public:
    void Say(Ref<GameObject> speaker, const std::string& text);

private:
    void OnAfterFrame() override;
    void OnFightEnd() { until_ = 0; } // Hides the bubble, so that it doesn't cover the battle's result.
    void Over();
    bool PlaceInFight(const stage::Camera& camera);
    bool IsClearInTown(glm::vec2 head);
    bool LiesOverAnother();

    Ref<Label> words;
    Ref<GameObject> speaker_;
    double until_ = 0;
};

/// Shows conversations and barks (short lines above a character's head) on the screen.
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

/// Shows a single conversation as bubbles above the speakers' heads. Each speaker's name is the name of an object. The player doesn't have
/// to tap, and there are no choices.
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
