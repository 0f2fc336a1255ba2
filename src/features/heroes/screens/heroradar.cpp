#include "features/heroes/screens/heroradar.h"

#include "data/tables/heroes.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DESCRIBE(HeroRadar, rectPoint)

void HeroRadar::UpdateUI()
{
    Hide();
    const auto values = values::Split(data->bpet->radar);
    for (size_t i = 0; i < std::min(rectPoint.size(), values.size()); ++i)
        rectPoint[i]->value = values::ParseFloat(values[i]);
}

void HeroRadar::Hide()
{
    for (const auto& bar : rectPoint)
        bar->value = 0;
}
