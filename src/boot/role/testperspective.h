#pragma once

#include "platform/component.h"

class Input;
class Perspective;
class Toggle;
class Widget;
struct Touch;

/// A panel over the cover for finding out how its picture should move. `play --tune-cover` shows it.
class TestPerspective : public Component {
public:
    /// Takes over what was typed. Anything that makes no sense throws, and nothing changes.
    void UpdateD();
    void UpdateMouse();
    /// The finger on the pad stands for the device.
    void Move(const Touch& touch);

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<Perspective> pers;
    Ref<Input> txtDis, txtTShort, txtTLong, txtPosX_, txtPosX, txtPosY_, txtPosY, txtXMin, txtXMax, txtYMin, txtYMax;
    Ref<Input> txtXRMin, txtXRMax, txtYRMin, txtYRMax; // degrees
    Ref<Toggle> togMouse;
    Ref<Widget> gobjMouse;
};
