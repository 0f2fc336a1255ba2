#include "features/dungeons/screens/tower/slidehptip.h"

#include "data/heroes/rows.h"
#include "ui/common/heroes/formationtowercell.h"

DESCRIBE(SlideHPTip, bloodSlider, CareerImage)

void SlideHPTip::SetBlood(float current, const Ptr<Base_pet>& row)
{
    constexpr std::array careers { "ui/sword", "ui/bow", "ui/staff" };
    if (row && row->career >= 1 && row->career <= std::ssize(careers))
        CareerImage->src = careers.at(size_t(row->career) - 1);
    bloodSlider->value = current;
    bloodSlider->fill = FillOfLife(current);
}
