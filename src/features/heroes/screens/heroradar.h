#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

struct HeroRadarVo {
    Ptr<Base_pet> bpet;
};

/// How strong a hero is in what: a bar for each number of its row.
class HeroRadar : public UIDataController<HeroRadarVo> {
public:
    void Hide();

private:
    void UpdateUI() override;

    std::vector<Ref<Bar>> rectPoint;
};
