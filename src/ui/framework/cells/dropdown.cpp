/*
 * Builds a list of options on the front canvas when the button is clicked, and turns a tap in it
 * into a new value. The list reports an index or -1 through `pick`, and the button closes it
 * before it takes the value. `list_` refers to the open list, so it also decides whether a click
 * opens or closes.
 */
#include "ui/framework/cells/dropdown.h"

#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(DropDown, options, caption, Value, changed)
DESCRIBE(DropDownList, window, view, list, Leave)

void DropDown::OnCreate()
{
    const auto arrow = AddChild<Image>("arrow");
    arrow->src = "ui/down";
    arrow->size = 18;
    arrow->at = layout::Anchor::Read("right");
    arrow->x = 14;
}

void DropDown::Value(int32_t value)
{
    // The value is stored before the signal goes out, so a handler that reads Value() gets the new
    // one.
    if (std::exchange(value_, value) != value)
        changed(value);
}

bool DropDown::Changed()
{
    // The caption wins over the options. The cast turns a negative value into a huge index, so -1
    // fails the same bounds check as a value past the end.
    text = !caption.empty() ? caption : size_t(value_) < options.size() ? options[size_t(value_)] : Caption();
    return Button::Changed();
}

void DropDown::OnClick(const Touch&)
{
    const auto canvas = UIController::CanvasFront();
    if (list_ || !canvas)
        return Close();
    list_ = templates.Make<DropDownList>("DropDownList", *canvas->Find<Widget>());
    for (size_t i = 0; i < options.size(); ++i) {
        const auto option = templates.Make<Button>("DropDownOption", *list_->list);
        option->text = options[i];
        option->frame = int32_t(i) == value_ ? "tabon" : "tab";
    }
    list_->pick.Add(*this, &DropDown::Pick);
    PlaceList(*canvas->Find<Widget>());
}

/// Places the list below the button, or above it where there is more room. A list that is longer than that scrolls, and begins at the
/// chosen option.
void DropDown::PlaceList(Widget& canvas) const
{
    constexpr float apart = 4;
    Widget& window = *list_->window;
    Widget& list = *list_->list;
    const layout::Rect button = OnScreen(), all = canvas.Place();
    const glm::vec2 whole = list.Wanted() + glm::vec2(window.pad.left + window.pad.right, window.pad.top + window.pad.bottom);
    const float below = button.y + button.h + apart, roomBelow = all.h - below - apart, roomAbove = button.y - 2 * apart;
    // If 300 points are wanted with 200 below and 250 above, the list opens above and is cut to
    // 250.
    const bool isBelow = whole.y <= roomBelow || roomBelow >= roomAbove;
    const float high = std::min(whole.y, isBelow ? roomBelow : roomAbove);
    window.w = std::max(whole.x, button.w);
    window.h = high;
    // The inner max keeps the upper limit at 0 or more when the window is wider than the canvas,
    // since std::clamp needs ordered limits.
    window.x = std::clamp(button.x - all.x, 0.f, std::max(0.f, all.w - window.w.points));
    window.y = isBelow ? below : button.y - apart - high;
    if (high >= whole.y)
        return;
    if (const auto ui = world.Find<Ui>())
        ui->LayOut(); // before that, the list has no length to scroll
    list_->view->Offset(std::min(float(value_) * (list.Kids().front()->Wanted().y + list.gap), list_->view->Longest()));
}

void DropDown::Pick(int32_t option)
{
    // Closing comes first, so handlers of `changed` run when the list is already gone. -1 only
    // closes.
    Close();
    if (option >= 0)
        Value(option);
}

void DropDown::Close()
{
    if (list_)
        list_->object->Destroy();
    list_ = nullptr;
}

void DropDownList::OnClickInside(Widget& clicked)
{
    const auto& options = list->Kids();
    // The rows were made in the order of the options, so a row's position is its option's index.
    const auto found = std::ranges::find(options, &clicked);
    if (found != options.end())
        pick(int32_t(found - options.begin()));
    else if (&clicked == this)
        Leave();
}
