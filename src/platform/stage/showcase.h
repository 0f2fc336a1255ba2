#pragma once

#include "platform/stage/body.h"

#include "platform/ui/widget.h"

struct SDL_Texture;

namespace stage {

class Stage;

/// Gives widgets access to the stage. The window sets it; without a window, figures in screens are invisible.
struct Backstage {
    explicit Backstage(World&) { }

    std::function<Stage*()> stage;
};

/// Shows 3D figures inside a screen: all bodies and effects on or below its object, with a transparent background:
///
///     <stage.Showcase id="hero" w="320" h="420" spin="30"><stage.Body look="archer"/></stage.Showcase>
class Showcase : public Widget {
public:
    Showcase();
    ~Showcase() override;

    /// Replaces the last figure by a new one, or removes it if `look` is empty.
    Ref<Body> Show(const FigureText& look, const FigureText& mount = {});
    /// Shows an existing object, such as a model out of a pack, and makes it a child of this widget. The previous figure is destroyed.
    void Put(Ref<GameObject> figure);

    float tall = 0; // visible height in metres; 0 fits the figures
    float angle = 0; // current rotation of the figures, in degrees
    float spin = 0; // automatic rotation in degrees per second, while the player doesn't drag them
    bool turns = true; // the player can turn them by dragging

protected:
    bool Fills() const override { return false; }
    bool TakesDrag(glm::vec2 way) const override;
    void OnDrag(const Touch& touch) override;
    void OnDragBegin(const Touch&) override { isHeld_ = true; }
    void OnDragEnd(const Touch&) override { isHeld_ = false; }
    void OnFrame() override;
    void Paint(theme::Painter& painter) override;

private:
    struct View;
    void Draw(SDL_Texture* picture, bool isGrey);

    std::unique_ptr<View> view_; // created when it is first drawn
    Ref<GameObject> figure_;
    bool isHeld_ = false, isBroken_ = false;
};

}
