#include "boot/program/picture.h"

#include "core/display.h"
#include "platform/guard.h"
#include "platform/stage/set.h"
#include "platform/stage/showcase.h"
#include "platform/world.h"

#include <cmath>

Picture::Picture(Ui& ui, Screen screen, float zoom)
    : window(ui, screen, zoom)
    , world_(ui.world)
{
    world_.Get<stage::Backstage>().stage = [this] { return TheStage(); };
    window.drawWorld = [this] { hasWorld_ ? DrawWorld() : DrawBehindPage(); };
}

Picture::~Picture() { world_.Get<stage::Backstage>().stage = nullptr; }

/// Returns the renderer of the 3D world, which is created at the first call. Without a graphics device it is null, and screens have a black
/// background.
stage::Stage* Picture::TheStage()
{
    if (!stage_ && window.Handle() && !std::exchange(hasTried_, true))
        Guard(nullptr, "drawing the world", [&] {
            stage_ = std::make_unique<stage::Stage>(window.Handle(), Settings());
            // In software, the first scene begins without smooth edges, which are slow and need 30 MB. This ends when the settings change,
            // see FollowChoice.
            plainness_ = Plainness(/*level=*/eases && stage::Stage::IsSoftware() ? 1 : 0);
            stage_->Settings(Settings());
        });
    return stage_.get();
}

void Picture::Draw()
{
    if (!set_ || !set_->object->ActiveInScene())
        set_ = world_.Find<stage::Set>();
    if (set_ && set_ != entered_) {
        entered_ = set_;
        plainness_.EnterScene();
    }
    if (std::exchange(hasWorld_, set_ && TheStage()) && !hasWorld_)
        coveredAt_ = world_.clock.RealNow();
    const auto begun = std::chrono::steady_clock::now();
    window.Draw();
    if (eases && hasWorld_)
        plainness_.Drawn(std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count());
}

/// Applies changed settings exactly as the player has chosen them, until frames are slow again. On a very slow device only settings that
/// ask for more do so: each login sets them anew, and the device would begin again with the best quality.
void Picture::FollowChoice()
{
    const auto now = std::make_shared<stage::StageSettings>(world_.Get<Display>().ForStage());
    if (chosen_ && *chosen_ != *now
        && (plainness_.Level() < 3 || now->scale > chosen_->scale || now->shadow > chosen_->shadow || now->lines > chosen_->lines
            || now->glow > chosen_->glow || now->fog > chosen_->fog)) // the player can't choose the number of samples
        plainness_ = Plainness();
    chosen_ = now;
}

/// Returns the settings for drawing. If drawing is too slow, they are reduced step by step.
stage::StageSettings Picture::Settings() const
{
    stage::StageSettings settings = world_.Get<Display>().ForStage();
    if (plainness_.Level() > 0) {
        settings.samples = settings.figureSamples = 1;
        settings.glow = false;
        settings.shadow /= 2;
    }
    if (plainness_.Level() > 1)
        settings.shadow = 0;
    if (plainness_.Level() > 2)
        settings.scale = std::min(settings.scale, 0.6f);
    if (plainness_.Level() > 3) {
        settings.scale = std::min(settings.scale, PlainestScale());
        settings.smoothScale = false;
    }
    return settings;
}

/// Returns the resolution at the plainest level. It has the same number of pixels in a window of any size.
float Picture::PlainestScale() const
{
    constexpr float pixels = 640 * 360;
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window.Handle(), &width, &height);
    return std::sqrt(pixels / float(std::max(1, width * height)));
}

/// Draws the 3D world. If the driver can't, the interface is still drawn, so that the player can choose other settings.
void Picture::DrawWorld()
{
    FollowChoice();
    TheStage()->Settings(Settings());
    Guard(set_.Get(), "drawing the world", [&] { set_->Draw(*TheStage()); });
}

/// Keeps the last picture of the world for a moment after a page has covered it, because the page's background fades in.
void Picture::DrawBehindPage()
{
    constexpr double longest = 0.1; // seconds
    if (world_.clock.RealNow() < coveredAt_ + longest)
        Guard(nullptr, "drawing the world again", [&] { stage_->DrawAgain(); });
}

void Picture::Save(const std::string& file)
{
    Draw();
    world_.Frame(0.02); // updates the names above the figures, whose positions are known now
    window.Save(file);
}
