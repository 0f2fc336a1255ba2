#pragma once

#include "platform/stage/body.h"

#include "platform/ui/widget.h"

struct SDL_Texture;

namespace stage {

class Stage;

/// Where screens get their stage from. Whoever has a window sets it; without one, figures in screens stay invisible.
struct Backstage {
    explicit Backstage(World&) { }

    std::function<Stage*()> stage;
};

/// Figures inside a screen: what stands on or below its object (bodies, effects), over whatever lies behind it.
///
///     <stage.Showcase id="hero" w="320" h="420" spin="30"><stage.Body look="archer"/></stage.Showcase>
class Showcase : public Widget {
public:
    Showcase();
    ~Showcase() override;

    /// One figure, in place of the last one; none when `look` is empty.
    Ref<Body> Show(const FigureText& look, const FigureText& mount = {});
    /// The same with an object that was made elsewhere, such as a model out of a pack. It moves here.
    void Put(Ref<GameObject> figure);

    float tall = 0; // metres of the world from its lower to its upper edge; 0: as many as its figures need
    float angle = 0; // how far the figures are turned now, in degrees
    float spin = 0; // degrees a second, while no finger holds them
    bool turns = true; // a finger may turn them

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

    std::unique_ptr<View> view_; // on the device; made with the first picture
    Ref<GameObject> figure_;
    bool isHeld_ = false, isBroken_ = false;
};

}
