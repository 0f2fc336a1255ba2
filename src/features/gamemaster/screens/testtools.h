#pragma once

#include "platform/gameobject.h"

/// Loads a scene in place of the current ones, to test it.
class TestLoadScene : public Component {
public:
    void LoadScene(const std::string& scene);
};

/// The developer tools at the edge of the window, which `play --tools` shows.
class TestTools : public Component {
private:
    void OpenCommands();
    /// Opens a tool and closes the previous one. If the tool is open already, closes it.
    void Show(const std::string& panel);

    Ref<GameObject> panel_;
    std::string shown_;
};
