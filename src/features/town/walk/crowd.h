#pragma once

#include "platform/component.h"
#include "platform/random.h"

namespace Quorl2::Walk {

/// Passers-by, who belong to nobody: `<Quorl2.Walk.NPCCreater count="6"/>`. They walk about the town, stop now and then, and wait for
/// the player's figure to pass.
class NPCCreater : public Component {
public:
    int32_t count = 6; // still to come

    /// Hides or shows the passers-by of all towns. Those of the next town are hidden, too, until they may show again.
    static void Hide() { isHide = true; }
    static void Show() { isHide = false; }
    /// One more comes, or one of them goes. Films of the town call them: `Do "SendMessage(CreateAdd,Crowd)"`.
    void CreateAdd() { ++count; }
    void Delete();

private:
    void OnFrame() override;
    void Create();

    static bool isHide;
};

/// Lets a figure walk about as a passer-by. Scenes can add it to their own figures, too.
class Stroller : public Component {
public:
    float speed = 1.4f;
    float rest = 5; // seconds

private:
    void OnStart() override;
    void OnStep() override;
    void SetOut();

    Random looks_;
    float waits_ = 0;
    Ref<Component> agent_;
};

}
