#include "features/dungeons/screens/tower/slidehptip.h"

#include "data/tables/heroes.h"

DESCRIBE(SlideHPTip, bloodSlider, CareerImage)

void SlideHPTip::SetBlood(float current, const Ptr<Base_pet>& row)
{
    constexpr std::array careers { "ui/sword", "ui/bow", "ui/staff" };
    constexpr float critical = 0.1f, low = 0.3f;
    if (row && row->career >= 1 && row->career <= std::ssize(careers))
        CareerImage->src = careers.at(size_t(row->career) - 1);
    bloodSlider->value = current;
    bloodSlider->fill = current < critical ? "barlife" : current < low ? "barlow" : "barwell";
}
