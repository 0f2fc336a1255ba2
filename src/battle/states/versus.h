#pragma once

#include "assets/loading/loadprogressui.h"
#include "data/records/fwd.h"

class HeroModel;

namespace M::Battle::Load {

/// Shows two players face to face while their battle is being loaded.
class LoadProgressUI_1V1 : public LoadProgressUI {
public:
    /// The first hero of each side, and the contest by its `jump`, such as "LadderCompetition". Nothing changes when a hero is missing.
    void InitData(const Ptr<User_pet>& left, const Ptr<User_pet>& right, std::string_view contest);

protected:
    void OnCreate() override;

private:
    void LoadCompModel(Ref<HeroModel> model);

    struct HeroInfo {
        Ref<Label> txt_level, txt_name, txt_fight; // the first has the contest's name
        Ref<HeroModel> heroModel;
    };
    std::array<HeroInfo, 2> heroInfo_;
};

}
