#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class Radar;

struct HeroRadarVo {
    Ptr<Base_pet> bpet;
};

/// A chart of a hero's strengths: each of its five corners is as far out as a number of the hero's row.
class HeroRadar : public UIDataController<HeroRadarVo> {
public:
    void Hide();

private:
    void UpdateUI() override;

    Ref<Radar> meshFilter;
};
