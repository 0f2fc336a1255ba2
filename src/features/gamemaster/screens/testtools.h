#pragma once

#include "platform/gameobject.h"

/// Loads a scene in the place of the others, to try it out.
class TestLoadScene : public Component {
public:
    void LoadScene(const std::string& scene);
};

/// The tools of the game's makers at the side of the window: `play --tools`.
class TestTools : public Component {
private:
    void OpenCommands();
    /// One at a time; a second press closes it.
    void Show(const std::string& panel);

    Ref<GameObject> panel_;
    std::string shown_;
};
