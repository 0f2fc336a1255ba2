#pragma once

#include "platform/ui/widget.h"

enum class RedNodeImgType : int32_t { Small, Big };

/// A red dot at the corner of the element that contains it. It says that something new or a reward waits there.
class RedDot : public Widget {
public:
    RedDot();

    void SetRed(bool isRed) { isRed_ = isRed; }
    bool IsRed() const { return isRed_; }

    RedNodeImgType imgType = RedNodeImgType::Small;

protected:
    glm::vec2 Content(float room) override;
    bool Fills() const override { return false; }
    void Paint(theme::Painter& painter) override;

private:
    bool isRed_ = false;
};

/// Shows the state of a node of the red-dot tree: `<Button icon="func/mail"><RedNodeController nodeName="root/mail"/></Button>`.
class RedNodeController : public RedDot {
public:
    /// Shows another node. Recycled cells of lists call this when they show another row. With an empty name, there is no dot.
    void SetNodeName(std::string name);
    /// Hides this dot, or lets it show the state of the node again.
    void UpdateNew(bool isOpen);

    std::string nodeName;

private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void Refresh();

    bool isOpen_ = true;
};

/// Shows the state of a key of the older service for red dots: `<Button text="Draw"><RedNode noteName="card/hero"/></Button>`. The key is
/// checked again whenever the player's state has changed.
class RedNode : public RedDot {
public:
    /// Switches this dot on or off. Switching it on checks its key again.
    void UpdateNew(bool isOpen);

    std::string noteName;
    /// Whether the news of this key count as seen as soon as this dot has been created once.
    bool firstEnterSet = false;
    // Options for what a click on the element around the dot does. See Port_RedMessage.
    bool ckeckFirstEnter = false, clickOnce = false, clickAfterUpdate = false;

private:
    void OnStart() override;
    void Request();
    void OnNewUpdate(bool isRed) { SetRed(isRed && isOpen_); }
    void OnPointerClick();

    bool isOpen_ = true;
};
