#include "features/tutorials/screens/guidetarget.h"

#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/marketgoods.h"
#include "platform/ui/list.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/equipment/equipbag.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/mainscreen/mainbuttons.h"

namespace {

/// Returns the list at this path of ids, or null.
Ref<List> ListIn(Ui& ui, std::string_view place)
{
    const Ref<Widget> found = ui.Find(place);
    return found ? found->object->Find<List>() : nullptr;
}

/// Returns the cell of the first row that passes the test. If the cell isn't visible, `way` of the result says in which direction to
/// scroll.
template <class Row, class Test>
GuideTarget RowOf(const List& list, Test&& test)
{
    const auto isWanted = [&test](const Any& each) { return each.Record<Row>() && test(*each.Record<Row>()); };
    const auto found = std::ranges::find_if(list.Rows(), isWanted);
    if (found == list.Rows().end())
        return {};
    const auto row = int32_t(found - list.Rows().begin());
    const layout::Rect seen = list.OnScreen();
    int32_t way = 0;
    for (const Ref<Cell>& cell : list.object->FindAll<Cell>()) {
        const glm::vec2 at = cell->OnScreen().Middle();
        if (cell->row == row && seen.Has(at))
            return { cell };
        if (cell->row >= 0) // `row` is -1 for cells inside other cells
            way = cell->row > row || (cell->row == row && at.x < seen.Middle().x) ? -1 : 1;
        if (cell->row == row)
            break;
    }
    return { nullptr, way };
}

/// Returns the first card of a hero on the screen that passes the test.
template <class Test>
GuideTarget CardOf(const Widget& screen, Test&& test)
{
    for (const Ref<HeroPetCard>& card : screen.object->FindAll<HeroPetCard>()) {
        if (card->userPet && card->basePet && test(*card))
            return { card };
    }
    return {};
}

/// Returns all cells inside the widget at this path of ids.
std::vector<Ref<CommonCell>> CellsIn(Ui& ui, std::string_view place)
{
    const Ref<Widget> found = ui.Find(place);
    return found ? found->object->FindAll<CommonCell>() : std::vector<Ref<CommonCell>>();
}

/// Returns the cells in this widget that contain something the player owns, the weakest first.
std::vector<Ref<Widget>> Filled(Ui& ui, std::string_view place)
{
    std::vector<Ref<Widget>> filled;
    for (const Ref<CommonCell>& cell : CellsIn(ui, place)) {
        if (cell->Data() && cell->Data()->num > 0)
            filled.push_back(cell->Parent());
    }
    return filled;
}

// ---- The special words at the beginning of a target. `what` is the text after the word ----

/// Returns the first row of the mission list on the main screen.
GuideTarget Mission(Ui& ui, std::string_view) { return { ui.Find("MissionMainList[1]") }; }

/// Returns a hero who isn't in the line-up yet.
GuideTarget FreeHero(Ui& ui, std::string_view)
{
    // Only cards of this screen count, as others may be open below it. The screen's own data counts, as the line-up may not have been saved
    // yet.
    const Ref<Widget> lineUp = ui.Find("FormationV2");
    return lineUp ? CardOf(*lineUp, [](const HeroPetCard& card) { return card.userPet->lv > 0 && card.pos < 1; }) : GuideTarget();
}

/// Returns a hero whose skills can be raised.
GuideTarget SkilledHero(Ui& ui, std::string_view)
{
    return CardOf(ui, [](const HeroPetCard& card) { return card.userPet->lv > 0 && DataPort::pet->IsPetCanUpgradeSkills(*card.userPet); });
}

/// Returns the card of the hero with this id.
GuideTarget Card(Ui& ui, std::string_view what)
{
    return CardOf(ui, [pid = values::ParseInt(what)](const HeroPetCard& card) { return card.basePet->id == pid; });
}

/// Returns the last item in a widget that the player has.
GuideTarget LastFilled(Ui& ui, std::string_view what)
{
    const std::vector<Ref<Widget>> filled = Filled(ui, what);
    return { filled.empty() ? nullptr : filled.back() };
}

/// Returns the first item in a widget that the player has, which is the weakest one.
GuideTarget Weakest(Ui& ui, std::string_view what)
{
    const std::vector<Ref<Widget>> filled = Filled(ui, what);
    return { filled.empty() ? nullptr : filled.front() };
}

/// Returns the first piece of equipment that is marked as better than the worn one.
GuideTarget Better(Ui& ui, std::string_view what)
{
    const Ref<Widget> bag = ui.Find(what);
    for (const auto& cell : bag ? bag->object->FindAll<EquipBagSelectCell>() : std::vector<Ref<EquipBagSelectCell>>()) {
        if (cell->Data() && cell->Data()->type == EquipMark::Better)
            return { cell->object->Find<Widget>() };
    }
    return {};
}

/// Returns the most valuable material of a list, and the first one of several with the same quality.
GuideTarget Best(Ui& ui, std::string_view what)
{
    Ref<CommonCell> best;
    for (const Ref<CommonCell>& cell : CellsIn(ui, what)) {
        if (cell->Data() && cell->Data()->originData.Record<User_item>() && (!best || cell->Data()->quality > best->Data()->quality))
            best = cell;
    }
    return { best };
}

/// Returns the cards of the tutorial's hero in a shop, if the player can buy them with gold. The player may have no use for anything else,
/// and can't refuse what a forced step points at.
GuideTarget Goods(Ui& ui, std::string_view what)
{
    constexpr std::string_view cards = "pf_1029:";
    const Ref<List> goods = ListIn(ui, what);
    return goods ? RowOf<ExchangeItemData>(*goods,
                       [cards](const ExchangeItemData& each) {
                           return each.isBuy != 1 && each.award.starts_with(cards) && each.priceType == "gold"
                               && each.price <= DataPort::user->data->gold;
                       })
                 : GuideTarget();
}

/// Returns the button that opens this screen.
GuideTarget ButtonOf(Ui& ui, std::string_view view)
{
    const auto buttons = ui.object->FindAll<BtnFuncCell>();
    const auto found = std::ranges::find_if(buttons, [view](const auto& button) { return button->view == view; });
    return { found == buttons.end() ? nullptr : Ref<Widget>(*found) };
}

/// Returns a mode in the list of trials, or the whole list if the mode isn't visible.
GuideTarget Mode(Ui& ui, std::string_view what)
{
    const Ref<List> modes = ListIn(ui, "NetBattleEntrance/modes");
    GuideTarget found = modes ? RowOf<Base_exercise>(*modes, [what](const Base_exercise& row) { return row.jump == what; }) : GuideTarget();
    if (found.way != 0)
        found.widget = modes;
    return found;
}

const std::map<std::string_view, GuideTarget (*)(Ui& ui, std::string_view what)> kinds { { "mission", Mission }, { "free", FreeHero },
    { "skilled", SkilledHero }, { "card", Card }, { "filled", LastFilled }, { "weakest", Weakest }, { "better", Better }, { "best", Best },
    { "goods", Goods }, { "view", ButtonOf }, { "mode", Mode } };

}

GuideTarget GuideTarget::Find(World& world, std::string_view target)
{
    const Ref<Ui> ui = world.Find<Ui>();
    if (target.empty() || !ui)
        return {};
    const size_t space = std::min(target.find(' '), target.size());
    if (const auto kind = kinds.find(target.substr(0, space)); kind != kinds.end())
        return kind->second(*ui, target.substr(std::min(space + 1, target.size())));
    for (const std::string& path : values::Split(target, '|')) {
        if (const Ref<Widget> found = ui->Find(path))
            return { found };
    }
    return {};
}
