/*
 * Turns the radar text of a hero's row into numbers and passes them to the chart in the order in
 * which they are written.
 */
#include "ui/common/heroes/heroradar.h"

#include "data/heroes/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/widgets/outline.h"

DESCRIBE(HeroRadar, meshFilter)

void HeroRadar::UpdateUI()
{
    std::vector<float> shares;
    for (const std::string& each : values::Split(data->bpet->radar))
        shares.push_back(values::ParseFloat(each));
    meshFilter->Values(shares);
    // Needed because Hide may have been called before.
    meshFilter->Shown(true);
}

void HeroRadar::Hide() { meshFilter->Shown(false); }
