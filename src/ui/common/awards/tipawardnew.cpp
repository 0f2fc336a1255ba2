#include "ui/common/awards/tipawardnew.h"

#include "data/gems-items/rows.h"
#include "data/tutorials/teachstepmanage.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TipAwardNewCell, cell, rays, flash, ring, sparks, txtName, Land)
DESCRIBE(TipAwardNew, target, light, scroll, gridLayoutGroup, txtGoOn, paper, UpdateListPos, CloseUI)

namespace {

constexpr double first = 1, apart = 0.5,
                 hurried = 0.1; // seconds: before the first prize, between two prizes, and between later ones if there are many
constexpr size_t patient = 10; // after so many prizes, the others follow quickly
constexpr int32_t mostRows = 3; // visible at the same time
constexpr int32_t fine = 3; // the lowest quality that gets additional light effects

}

// ---- A cell for one prize ----

void TipAwardNewCell::SetData(Ptr<CommonCellData> data)
{
    cell->Data(data);
    cell->touch = Touchable::Through;
    txtName->text = data->name;
    const theme::Color color = theme::Color::Read(fmt::format("q{}", std::clamp(data->quality, 0, 6)));
    txtName->color = fmt::format("q{}*1.3", std::clamp(data->quality, 0, 6));
    rays->tint = flash->tint = ring->tint = sparks->tint = theme::Mix(color, {}, 0.35f);
    for (const Ref<Widget>& part : { Ref<Widget>(cell), Ref<Widget>(txtName), Ref<Widget>(rays), Ref<Widget>(flash) })
        part->alpha = 0;
}

const Ptr<CommonCellData>& TipAwardNewCell::Prize() const { return cell->Data(); }

void TipAwardNewCell::SetSize(float size)
{
    constexpr float usual = 80, top = 4, longName = 152; // enough for "Captain Aurelia fragment" in two lines
    const float middle = top + size / 2, by = size / usual, width = std::max(size + 48, longName);
    const auto around = [&](Widget& light, float length) {
        light.w = light.h = length * by;
        light.y = middle - length * by / 2;
    };
    cell->w = cell->h = size;
    w = width;
    h = size + 46;
    txtName->w = width - 2;
    around(*rays, 196);
    around(*flash, 156);
    around(*sparks, 40);
    ring->y = middle;
    ring->size = 90 * by;
}

bool TipAwardNewCell::IsFine() const
{
    constexpr int32_t money = 0;
    const auto item = cell->Data()->originData.Record<Base_item>();
    return cell->Data()->quality >= fine && !(item && item->type == money);
}

void TipAwardNewCell::Reveal()
{
    // during lessons, a tap on the cell closes the window like one beside it, instead of opening the cell's tip
    cell->touch = TeachStepManage::IsTeach() ? Touchable::Through : Touchable::On;
    cell->scale = glm::vec2(2.4f);
    world.tweens.To(*cell, &Widget::alpha, 1.f, 0.12).With(Ease::Linear);
    world.tweens.To(*cell, &Widget::scale, glm::vec2(1), 0.16).With(Ease::QuadIn).Then(*this, &TipAwardNewCell::Land);
}

/// Plays the effects of a prize that has just landed on the screen.
void TipAwardNewCell::Land()
{
    const bool isFine = IsFine();
    cell->scale = glm::vec2(1.18f, 0.86f);
    world.tweens.To(*cell, &Widget::scale, glm::vec2(1), 0.5).With(Ease::ElasticOut);
    world.tweens.To(*txtName, &Widget::alpha, 1.f, 0.2);
    flash->alpha = 1;
    world.tweens.To(*flash, &Widget::alpha, isFine ? 0.35f : 0.f, 0.5);
    ring->Burst(isFine ? 2 : 1);
    sparks->Burst(isFine ? 26 : 10);
    if (isFine) {
        rays->scale = glm::vec2(0.3f);
        world.tweens.To(*rays, &Widget::alpha, shine, 0.3);
        world.tweens.To(*rays, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
    }
    world.Get<audio::Mixer>().Play(isFine ? "AwardFine" : "AwardLand");
}

// ---- The window ----

/// If the window is open already, adds the new prizes to it instead of opening it again.
static const bool joins = MainController::OnOpening("TipAwardNew", [](std::string&, OpenOptions& options) {
    const std::string* awards = options.data.Value<std::string>();
    const auto shown = UIViewManager::FindPanel("TipAwardNew");
    if (!awards || !shown || UIViewManager::instance().IsLeaving(*shown))
        return true;
    const auto reveal = shown->object->Find<TipAwardNew>();
    if (shown->viewState == ViewState::Show)
        return reveal->Add(*awards), false;
    options.data = reveal->Given() + "," + *awards; // the window is still opening, so it gets both
    return true;
});

/// Opens the window with the awards that it was given. Until it closes, guides are hidden and the hero in town stands still.
void TipAwardNew::SetData()
{
    attention_ = world.Get<Attention>().Take(*this);
    Add(Given());
    target->scale = glm::vec2(0.2f);
    world.tweens.To(*target, &Widget::scale, glm::vec2(1), 0.35).With(Ease::BackOut);
    world.Get<audio::Mixer>().Play("AwardOpen");
}

std::string TipAwardNew::Given() const
{
    const Any given = GetPinelineData();
    const std::string* awards = given.Value<std::string>();
    return awards ? *awards : "";
}

void TipAwardNew::Add(const std::string& awards)
{
    for (const std::string& award : values::Split(awards)) {
        const auto cell = templates.Make<TipAwardNewCell>("TipAwardNewCell", *gridLayoutGroup);
        cell->SetData(New<CommonCellData>(award));
        tipAwardNewCells.push_back(cell);
    }
    Arrange();
    TipPort::ViewBlock(*this); // blocks touches until all prizes are revealed
    txtGoOn->Shown(false);
    CancelLater("UpdateListPos");
    Later(IndexNumber == 0 ? first : apart, "UpdateListPos");
}

/// Arranges up to seven prizes as large cells in one row. More prizes get smaller cells in several rows, which scroll to the newest ones.
void TipAwardNew::Arrange()
{
    const auto count = int32_t(tipAwardNewCells.size());
    const int32_t columns = std::clamp(count, 1, count < 8 ? 7 : 5), rows = (count + columns - 1) / columns;
    for (const auto& cell : tipAwardNewCells)
        cell->SetSize(count <= 3 ? 130 : count < 8 ? 92 : 76);
    const glm::vec2 cell = count > 0 ? tipAwardNewCells[0]->Wanted() : glm::vec2(0);
    gridLayoutGroup->cols = columns;
    scroll->pad = rows > mostRows ? layout::Edges { 50, 6, 50, 0 } : layout::Edges { 50, 30, 50, 20 };
    scroll->w = float(columns) * (cell.x + gridLayoutGroup->gap) + scroll->pad.left + scroll->pad.right;
    scroll->h = float(std::min(rows, mostRows)) * (cell.y + gridLayoutGroup->gap) + scroll->pad.top + scroll->pad.bottom;
    target->y = rows < mostRows ? 154 : 96;
    light->y = target->y + 45; // behind the title
    scroll->clip = rows > mostRows; // without clipping, light effects can shine beyond the list
}

/// Returns the seconds between the last revealed prize and the next one.
float TipAwardNew::Pause() const { return IndexNumber < patient ? apart : hurried; }

/// Reveals the next prize and scrolls to it.
void TipAwardNew::UpdateListPos()
{
    if (IndexNumber >= tipAwardNewCells.size())
        return Finish();
    const auto cell = tipAwardNewCells[IndexNumber++];
    cell->Reveal();
    if (const float below = cell->Place().y + cell->Place().h - scroll->Place().y - scroll->Place().h; below > scroll->Offset())
        scroll->ScrollTo(below);
    Later(Pause(), "UpdateListPos");
}

/// Called when all prizes are revealed. Lets the player close the window.
void TipAwardNew::Finish()
{
    TipPort::ViewUnblock(*this);
    txtGoOn->Shown(true);
    paper->Burst(70);
}

void TipAwardNew::CloseUI()
{
    attention_.Release();
    MainController::CloseUI(object->name);
}
