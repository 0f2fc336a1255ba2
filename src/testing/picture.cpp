#include "picture.h"

#include "core/display.h"
#include "platform/stage/set.h"
#include "platform/world.h"

Picture::Picture(Ui& ui, Screen screen, float zoom) : window(ui, screen, zoom), world_(ui.world) { }

Picture::~Picture() = default;

void Picture::Draw()
{
    const bool hasWorld = bool(world_.Find<stage::Set>());
    if (hasWorld && !stage_)
        stage_ = std::make_unique<stage::Stage>(window.Handle(), stage::StageSettings {});
    window.drawWorld = hasWorld ? [this] { DrawWorld(); } : std::function<void()>();
    window.Draw();
}

void Picture::DrawWorld()
{
    stage_->Settings(world_.Get<Display>().ForStage());
    if (const auto set = world_.Find<stage::Set>())
        set->Draw(*stage_);
}

void Picture::Save(const std::string& file)
{
    Draw();
    world_.Frame(0.02); // names follow the figures that were drawn
    window.Save(file);
}
