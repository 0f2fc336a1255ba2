#include "presentation/sound/uisoundcontroller.h"

#include "platform/audio/mixer.h"
#include "platform/audio/sound.h"
#include "platform/ui/list.h"
#include "platform/ui/ui.h"

DESCRIBE(SoundCell, _soundName)
DESCRIBE(UISoundController)

namespace {

const bool registered = BeforeFirstScene([] { UISoundController::CreateInstance(/*dontDestroyOnLoad=*/true); });

/// Returns the sound that the last part of a widget's name selects, or else the usual click.
std::string SoundOf(const std::string& name)
{
    const size_t last = name.rfind('_');
    const std::string piece = last == name.npos ? "" : name.substr(last + 1);
    return !piece.empty() && audio::sounds.Has(piece) ? piece : "Click2";
}

/// Returns whether a widget clicks when it is pressed. Besides buttons, these are rows, boxes and cells with a click handler, but not
/// texts, and not the large areas behind windows that close them.
bool IsButton(const Widget& widget, const Ui& ui)
{
    if (dynamic_cast<const Button*>(&widget) || dynamic_cast<const Toggle*>(&widget))
        return true;
    if (dynamic_cast<const Label*>(&widget) || (!widget.click && !dynamic_cast<const Cell*>(&widget)))
        return false;
    const layout::Rect place = widget.OnScreen(), screen = ui.Place();
    return place.w * place.h < screen.w * screen.h / 2;
}

}

void UISoundController::OnStart()
{
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->pressEnded.Add(*this, &UISoundController::OnPressEnded);
}

/// Plays the sound of a widget that was pressed. `isClick` is false if the finger left the widget before it was lifted.
void UISoundController::OnPressEnded(const Ref<Widget>& pressed, bool isClick)
{
    const Ref<Ui> ui = world.Find<Ui>();
    if (!ui || !IsButton(*pressed, *ui) || pressed->object->name.ends_with("_mainBtn"))
        return;
    const Ref<SoundCell> cell = pressed->object->Find<SoundCell>();
    if (isClick)
        world.Get<audio::Mixer>().Play(SoundOf(pressed->object->name), { .bus = "UI" });
    else if (cell)
        world.Get<audio::Mixer>().Play(cell->_soundName.empty() ? SoundOf(pressed->object->name) : cell->_soundName, { .bus = "UI" });
}
