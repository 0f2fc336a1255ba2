#include "features/pvp/screens/seasons/proficiencycell.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/pvp/matchrecords.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"

#include <fmt/format.h>

DESCRIBE(MatchingBtns, index)
DESCRIBE(ProficiencyCell, img, careerWoedImg, txtName, txtWinNum, btns)

using M::Language;

void MatchingBtns::OnDown(const Touch&)
{
    constexpr float held = .9f;
    scale = glm::vec2(held);
}

void MatchingBtns::OnUp(const Touch&)
{
    scale = glm::vec2(1);
    if (CB_)
        CB_(index);
}

void ProficiencyCell::OnCreate()
{
    for (const Ref<MatchingBtns>& button : btns) {
        button->setData([self = Ref<ProficiencyCell>(*this)](int32_t career) {
            if (self)
                self->onClickCareer(career);
        });
    }
}

void ProficiencyCell::setData(Ptr<User_pet> hero, Ptr<User_pk_match> matches, const std::string& userName)
{
    hero_ = std::move(hero);
    matches_ = std::move(matches);
    userName_ = userName;
    career_ = hero_->curCareer();
    updateUI();
}

void ProficiencyCell::onClickCareer(int32_t career)
{
    career_ = career;
    updateUI();
}

void ProficiencyCell::updateUI()
{
    Shown(bool(matches_));
    if (!matches_)
        return;
    const auto career = Base_career::getBaseBuyID(career_);
    const auto level = matches_->CurrBaseByCareer(career_);
    img->src = "icon/proficiency/" + (level ? level->pic : "");
    // "Lv. {0}"
    txtName->text = userName_.empty() ? Escaped(hero_->UserName())
                                      : fmt::format("{}    {}", Escaped(userName_), Language::DebugGet(340, { DataPort::user->Lv() }));
    careerWoedImg->Shown(bool(career));
    careerWoedImg->src = career ? "ui/" + career->weapon : "";
    txtWinNum->text = Language::DebugGet(15520, { career ? career->name : "", matches_->GetWin(career_) }); // "{0}: {1} won"
    for (const Ref<MatchingBtns>& button : btns)
        button->alpha = button->index == career_ ? 1 : .55f;
}
