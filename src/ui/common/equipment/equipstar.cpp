#include "ui/common/equipment/equipstar.h"

#include "data/equipment/rows.h"

DESCRIBE(EquipStar, objBig, objSmall)
DESCRIBE(EvoStar, Evo, isTypeHide)

void EquipStar::SetImageShow(const Base_equip& data)
{
    Draw(*objBig, data.star, data.getStarBigSort());
    Draw(*objSmall, data.strength, data.getStarSmallSort());
}

/// Draws the stars `shownOfAll[0]` of `shownOfAll[1]`, or nothing if the table has no text for them.
void EquipStar::Draw(StarImageV2& stars, const std::string& text, const std::array<int32_t, 2>& shownOfAll)
{
    stars.Shown(!text.empty() && text != "0");
    stars.Star(shownOfAll[0]);
    stars.StarNumBG(shownOfAll[1]);
}

void EvoStar::Evo(int32_t count)
{
    isShowBG = !isTypeHide;
    Star(count);
}
