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
    /// Shows another node from now on, such as that of the row that a recycled cell shows now. An empty name shows none.
    void SetNodeName(std::string name);
    /// Switches this dot on or off, whatever the node says.
    void UpdateNew(bool isOpen);

    std::string nodeName;

private:
    void OnCreate() override;
    void OnStart() override { Refresh(); }
    void Refresh();

    bool isOpen_ = true;
};

/// Shows the state of a key of the older service: `<Button text="Draw"><RedNode noteName="card/hero"/></Button>`. The key is looked
/// at again whenever the player's state has changed.
class RedNode : public RedDot {
public:
    /// Switches this dot on or off. If it is on, its key is looked at again.
    void UpdateNew(bool isOpen);

    std::string noteName;
    /// News of this key have been seen as soon as the dot was there once.
    bool firstEnterSet = false;
    // What a click on the element around the dot does. See Port_RedMessage.
    bool ckeckFirstEnter = false, clickOnce = false, clickAfterUpdate = false;

private:
    void OnStart() override;
    void Request();
    void OnNewUpdate(bool isRed) { SetRed(isRed && isOpen_); }
    void OnPointerClick();

    bool isOpen_ = true;
};
