#include "battle/states/versus.h"

#include "battle/flow/gameinfo.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "platform/ui/richtext.h"
#include "ui/common/heroes/heromodel.h"

DESCRIBE(M::Battle::Load::LoadProgressUI_1V1)

namespace M::Battle::Load {

/// Finds the widgets of both sides.
void LoadProgressUI_1V1::OnCreate()
{
    LoadProgressUI::OnCreate();
    for (const int side : { 0, 1 }) {
        const auto name = [side](const char* part) { return fmt::format("{}_{}", part, side); };
        heroInfo_[side] = { Part<Label>(name("txt_level")), Part<Label>(name("txt_name")), Part<Label>(name("txt_fight")),
            Part<HeroModel>(name("heroModel")) };
        heroInfo_[side].heroModel->onLoadModelComplete.Add(*this, &LoadProgressUI_1V1::LoadCompModel);
    }
}

/// Plays the animation with which a hero shows off.
void LoadProgressUI_1V1::LoadCompModel(Ref<HeroModel> model) { model->Play(PersonModel::IDLE2); }

/// Shows the first hero of each side in the battle that is being loaded.
void LoadProgressUI_1V1::ShowLeaders(std::string_view contest)
{
    if (!GameInfo::listRole.empty() && !GameInfo::listEnemy.empty())
        InitData(GameInfo::listRole.front()->userPet, GameInfo::listEnemy.front()->userPet, contest);
}

void LoadProgressUI_1V1::InitData(const Ptr<User_pet>& left, const Ptr<User_pet>& right, std::string_view contest)
{
    if (!left || !right)
        return;
    const auto& contests = Base_exercise::baseList();
    const auto row = std::ranges::find(contests, contest, &Base_exercise::jump);
    const Ptr<User_pet> heroes[] { left, right };
    for (const int side : { 0, 1 }) {
        const HeroInfo& info = heroInfo_[side];
        info.txt_level->text = row == contests.end() ? "" : (*row)->name;
        info.txt_name->text = Escaped(heroes[side]->UserName());
        info.txt_fight->text = Language::DebugGet(101) + std::to_string(heroes[side]->FightPower()); // "Power "
        info.heroModel->Data(heroes[side]);
    }
}

}
