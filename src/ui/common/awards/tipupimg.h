#pragma once

#include "platform/ui/widgets.h"

class Sparks;

enum class TipUpType : int32_t {
    Skill_Success,
    Skill_Fall,
    GemPunching_Success,
    GemPunching_Fall,
    StarRefine_Success,
    StarRefine_Fall,
    StarRefine_Normal
};

/// How a try ended, stamped on the screen for a moment: "Success!" with light, a failure without.
class TipUpImg : public Box {
public:
    /// Without a parent, the picture shows in front of the main screen.
    static void ShowTip(Ref<GameObject> parent, TipUpType type, bool isWin);
    /// Any other word.
    static void ShowTip(Ref<GameObject> parent, const std::string& word, bool isWin);

private:
    void Play(const std::string& word, bool isWin);
    void Win();
    void Lose();

    Ref<Label> txtWord;
    Ref<Widget> band, rays;
    Ref<Sparks> sparks, ring;
};
