#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class Radar;

struct HeroRadarVo {
    Ptr<Base_pet> bpet;
};

/// A radar chart with five attributes of a hero. The distance of a corner from the centre is the attribute's value.
class HeroRadar : public UIDataController<HeroRadarVo> {
public:
    void Hide();

private:
    void UpdateUI() override;

    Ref<Radar> meshFilter;
};
