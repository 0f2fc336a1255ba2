#pragma once

#include "platform/component.h"
#include "platform/random.h"

namespace Quorl2::Walk {

/// Creates passers-by, who are only decoration: `<Quorl2.Walk.NPCCreater count="6"/>`. They walk about the town, stop now and then, and
/// wait for the player's character to pass.
class NPCCreater : public Component {
public:
    int32_t count = 6; // how many passers-by are still to be created

    /// Hides or shows the passers-by. The setting is static, so it also holds for a town that is loaded later.
    static void Hide() { isHide = true; }
    static void Show() { isHide = false; }
    /// Adds a passer-by, or removes one. Cutscenes call these functions: `Do "SendMessage(CreateAdd,Crowd)"`.
    void CreateAdd() { ++count; }
    void Delete();

private:
    void OnFrame() override;
    void Create();

    static bool isHide;
};

/// Lets a character walk about as a passer-by. Scenes can add the component to their own characters, too.
class Stroller : public Component {
public:
    float speed = 1.4f;
    float rest = 5; // seconds of a pause

private:
    void OnStart() override;
    void OnStep() override;
    void SetOut();

    Random looks_;
    std::string pause_; // the clip of its pauses
    float waits_ = 0;
    Ref<Component> agent_;
};

}
