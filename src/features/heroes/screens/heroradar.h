#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class Radar;

struct HeroRadarVo {
    Ptr<Base_pet> bpet;
};

/// How strong a hero is in what: a shape whose five corners reach as far as the numbers of its row.
class HeroRadar : public UIDataController<HeroRadarVo> {
public:
    void Hide();

private:
    void UpdateUI() override;

    Ref<Radar> meshFilter;
};
