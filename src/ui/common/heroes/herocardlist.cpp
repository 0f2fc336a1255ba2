/*
 * Lays out groups of hero cards as lines of a list, each holding a title or a row of cards. Groups
 * cuts the groups into HeroCardLine records, and cellFor picks the cell by whether a line has a
 * title. Set columns and card before calling Groups, because each line takes a copy of them.
 */
#include "ui/common/heroes/herocardlist.h"

#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "platform/ui/templates.h"
#include "platform/ui/widgets.h"
#include "ui/common/heroes/heropetcard.h"

DESCRIBE(HeroCardList, columns, card)
DESCRIBE(HeroCardTitle, txtTitle)
DESCRIBE(HeroCardRow)

void HeroCardList::OnCreate()
{
    cellFor = [](const Any& row) { return row.Record<HeroCardLine>()->title.empty() ? "HeroCardRow" : "HeroCardTitle"; };
}

void HeroCardList::Groups(const std::vector<Group>& groups)
{
    std::vector<Ptr<HeroCardLine>> lines;
    for (const Group& group : groups) {
        if (!group.title.empty() && !group.cards.empty())
            lines.push_back(New<HeroCardLine>(HeroCardLine { card, columns, group.title, {} }));
        for (size_t i = 0; i < group.cards.size(); ++i) {
            // With 6 columns, 14 cards start lines at 0, 6 and 12, which hold 6, 6 and 2 cards.
            // columns must be above 0.
            if (i % size_t(columns) == 0)
                lines.push_back(New<HeroCardLine>(HeroCardLine { card, columns, "", {} }));
            lines.back()->cards.push_back(group.cards[i]);
        }
    }
    Rows(lines);
}

/// Called for a line that was filled with its cards. Lets them report clicks.
void HeroCardList::Filled(Cell& cell)
{
    if (auto* row = dynamic_cast<HeroCardRow*>(&cell)) {
        for (const auto& card : row->cards)
            card->onClickCard = onClickCard;
    }
}

void HeroCardTitle::Show(const Any& given) { txtTitle->text = given.Record<HeroCardLine>()->title; }

void HeroCardRow::Show(const Any& given)
{
    const auto line = given.Record<HeroCardLine>();
    cols = line->columns;
    // Cards are kept for the next line shown here, and surplus ones are hidden. Those already made
    // keep their template, even if the new line names another.
    while (cards.size() < line->cards.size())
        cards.push_back(templates.Make<HeroPetCard>(line->card, *this));
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Shown(i < line->cards.size());
        if (i < line->cards.size())
            cards[i]->Show(line->cards[i]);
    }
}
