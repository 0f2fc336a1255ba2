#include "platform/sample/bag.h"

#include "platform/ui/templates.h"

#include <fmt/format.h>

DESCRIBE(BagPanel, coin, crystal, tabs, list, item, stars, stats, txtRoom, txtItem, txtKind, txtAbout, sold, OnTab, OnPick, OnClickBack,
    OnClickSort, OnClickSell, OnClickUse)

namespace {

std::vector<Ptr<Item>> SampleItems()
{
    const char* kinds[] = { "sword", "armor", "helm", "boots", "ring", "bow", "potion", "potion", "scroll", "feather", "ore", "herb", "key",
        "egg", "mooncake", "crystal", "gift" };
    const int32_t qualities[] = { 5, 4, 4, 3, 6, 3, 1, 2, 3, 2, 1, 0, 4, 5, 2, 3, 6, 2, 1, 0, 4, 3, 2, 5, 1, 0, 3, 2, 4, 1, 6, 0, 2, 1 };
    std::vector<Ptr<Item>> items;
    for (int32_t i = 0; i < 34; ++i) // the first six kinds are equipment, of which there is one each
        items.push_back(New<Item>(
            std::string("item/") + kinds[i % 17], qualities[i], i % 17 < 6 ? 1 : (i * 37) % 98 + 2, /*isLocked=*/i == 0 || i == 4));
    return items;
}

}

void BagPanel::OnStart()
{
    coin->Show("3.86M");
    crystal->Show("12 450");
    items_ = SampleItems();
    for (int i = 0; i < 5; ++i)
        templates.Make("Star", *stars);
    const std::pair<const char*, const char*> lines[] = { { "Attack", "2 480 <color=jade>+312</color>" }, { "Critical", "14.5%" },
        { "Speed", "108 <color=red>-6</color>" }, { "Power", "<color=gold>86 200</color>" } };
    for (const auto& [name, value] : lines)
        templates.Make<StatRow>("StatRow", *stats)->Show(name, value);
    txtItem->text = "<color=q5>Tidebreaker</color>";
    txtKind->text = "Long blade   Lv 60";
    txtAbout->text = "<color=gold>Undertow</color>  Every fifth blow pulls foes closer and deals <color=coral>180%</color> damage.\n"
                     "<color=dim>Hammered out of a ship's anchor. It still hums when the tide turns.</color>";
    OnTab(0);
}

void BagPanel::OnTab(int32_t tab)
{
    std::vector<Ptr<Item>> shown; // tab 0 lists everything, 1 single things, and 2 stacks
    std::ranges::copy_if(
        items_, std::back_inserter(shown), [&](const Ptr<Item>& each) { return tab == 0 || (tab == 1) == (each->count == 1); });
    list->Rows(shown);
    list->Chosen(shown.empty() ? -1 : 0);
    txtRoom->text = fmt::format("<color=white>{}</color>/120", items_.size());
    ShowItem(shown.empty() ? nullptr : shown.front());
}

void BagPanel::OnPick(int32_t row) { ShowItem(list->Rows().at(size_t(row)).Record<Item>()); }
void BagPanel::ShowItem(const Ptr<Item>& shown) { item->Show(shown ? Any(shown) : Any()); }

void BagPanel::OnClickBack() { object->Destroy(); }

void BagPanel::OnClickSort()
{
    std::ranges::stable_sort(items_, std::greater(), [](const Ptr<Item>& each) { return each->quality; });
    OnTab(tabs->Chosen());
}

void BagPanel::OnClickSell() { ++sold; }
void BagPanel::OnClickUse() { }
