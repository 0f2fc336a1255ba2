#pragma once

#include "assets/loading/loadprogressui.h"
#include "data/base/fwdrecords.h"

class HeroModel;

namespace M::Battle::Load {

/// Shows two players face to face while their battle is being loaded.
class LoadProgressUI_1V1 : public LoadProgressUI {
public:
    /// Shows the first hero of each side and the name of the contest. `contest` is its `jump` in the table, such as "LadderCompetition".
    /// Does nothing if a hero is missing.
    void InitData(const Ptr<User_pet>& left, const Ptr<User_pet>& right, std::string_view contest);
    void ShowLeaders(std::string_view contest) override;

protected:
    void OnCreate() override;

private:
    void LoadCompModel(Ref<HeroModel> model);

    struct HeroInfo {
        Ref<Label> txt_level, txt_name, txt_fight; // `txt_level` shows the name of the contest
        Ref<HeroModel> heroModel;
    };
    std::array<HeroInfo, 2> heroInfo_;
};

}
