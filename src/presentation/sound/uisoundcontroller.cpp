#include "presentation/sound/uisoundcontroller.h"

#include "platform/audio/mixer.h"
#include "platform/audio/sound.h"
#include "platform/ui/ui.h"

DESCRIBE(SoundCell, _soundName)
DESCRIBE(UISoundController)

namespace {

const bool known = BeforeFirstScene([] { UISoundController::CreateInstance(true); });

std::string SoundOf(const std::string& name)
{
    const size_t last = name.rfind('_');
    const std::string piece = last == name.npos ? "" : name.substr(last + 1);
    return !piece.empty() && audio::sounds.Has(piece) ? piece : "Click2";
}

}

void UISoundController::OnStart()
{
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->pressEnded.Add(*this, &UISoundController::OnPressEnded);
}

void UISoundController::OnPressEnded(const Ref<Widget>& pressed, bool isClick)
{
    if (!dynamic_cast<Button*>(pressed.Get()) && !dynamic_cast<Toggle*>(pressed.Get()))
        return;
    const Ref<SoundCell> cell = pressed->object->Find<SoundCell>();
    if (isClick)
        world.Get<audio::Mixer>().Play(SoundOf(pressed->object->name), { .bus = "UI" });
    else if (cell)
        world.Get<audio::Mixer>().Play(cell->_soundName.empty() ? SoundOf(pressed->object->name) : cell->_soundName, { .bus = "UI" });
}
