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

/// Shows for a moment how an attempt ended. "Success!" comes with light effects, a failure without.
class TipUpImg : public Box {
public:
    /// Shows the word for this type. Without a parent, it appears in front of the main screen.
    static void ShowTip(Ref<GameObject> parent, TipUpType type, bool isWin);
    /// The same with any other word.
    static void ShowTip(Ref<GameObject> parent, const std::string& word, bool isWin);

private:
    void Play(const std::string& word, bool isWin);
    void Win();
    void Lose();

    Ref<Label> txtWord;
    Ref<Widget> band, rays;
    Ref<Sparks> sparks, ring;
};
