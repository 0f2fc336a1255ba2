#include "features/social/screens/playerinfo.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "features/social/model/violations.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heroiconlist.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(PlayerInfo, txtName, txtLv, txtExp, txtGood, txtFightNum, txtWinPer, txtScore, txtCredit, txtNote, imgName, imgWin, imgScore,
    heroList, heroModel, heroes, onClickChangHero, onClickChangName, OnClickTitles)

using M::Language;

void PlayerInfo::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::user->onValueChanged.Add(*this, &PlayerInfo::updataText);
}

/// Lists the heroes who can walk through the town for the player: the main hero in use, and all other summoned heroes.
void PlayerInfo::OnBeforeShow()
{
    heroes->Shown(false);
    voList.clear();
    auto all = DataPort::pet->GetAllUserPet();
    const auto role = DataPort::user->Role(); // The main hero comes first, since choosing it resets the character in town.
    const auto isListed = [&](const auto& hero) { return hero->lv > 0 && hero->BasePet() && (!hero->BasePet()->IsRole() || hero == role); };
    std::erase_if(all, [&](const auto& hero) { return !isListed(hero); });
    std::ranges::stable_sort(all, {}, [&](const auto& hero) { return std::pair(hero != role, hero->BasePet()->sortId); });
    const auto walking = DataPort::user->RoleTown();
    for (const auto& hero : all) {
        voList.push_back(New<HeroIconList_VO>(hero));
        voList.back()->isSelect = hero == walking;
    }
    updataText();
    updataUI();
}

/// Shows the player's level, statistics and violations.
void PlayerInfo::updataText()
{
    constexpr int32_t highest = 90, fullScore = 100;
    const User& user = *DataPort::user->data;
    txtName->text = Escaped(user.name);
    txtLv->text = fmt::format("Lv.{}", user.lv);
    txtGood->text = std::to_string(user.thumbs);
    txtFightNum->text = std::to_string(user.stagenum);
    const float ratio = float(user.winNum) / float(std::max(user.stagenum, 1));
    txtWinPer->text = values::Shown(std::nearbyint(double(ratio) * 10'000) / 100) + "%";
    imgWin->value = ratio;
    txtScore->text = std::to_string(user.comNum);
    imgScore->value = float(user.comNum) / fullScore;
    txtCredit->text = std::to_string(user.creditScore);
    // `exp` is the experience that a level needs, `exp2` that of all levels up to it.
    const auto row = user.lv >= highest
        ? nullptr
        : Rows<Base_exp>().First([&](const Base_exp& each) { return each.exp2 >= user.exp && each.lv == user.lv + 1; });
    // "Experience {0}", "Highest level"
    txtExp->text = row ? Language::DebugGet(418, { fmt::format("{}/{}", user.exp, row->exp) }) : Language::DebugGet(61);
    txtNote->text.clear();
    for (const auto& note : DataPort::violations->GetDataAll())
        txtNote->text += Escaped(note->info) + "\n";
    if (txtNote->text.empty())
        txtNote->text = Language::DebugGet(19084); // "No complaints."
}

/// Shows the hero who represents the player in town.
void PlayerInfo::updataUI()
{
    const auto walks = DataPort::user->RoleTown();
    const auto figure = walks ? walks : DataPort::user->Role();
    heroModel->Data(figure);
    imgName->text = figure ? figure->BasePet()->name : "";
    heroList->setData(voList, [there = Ref<PlayerInfo>(*this)](const Ptr<HeroIconList_VO>& chosen) {
        if (there)
            there->onSelect(chosen);
    });
}

/// Makes the chosen hero the one who walks through the town for the player. Ignores choices that follow each other too quickly.
void PlayerInfo::onSelect(const Ptr<HeroIconList_VO>& chosen)
{
    constexpr int32_t rest = 2;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now - currtime < rest)
        return;
    currtime = now;
    Request("Main.changeTownPid", { { "pid", chosen->pet->pid } }).Send(*this, [chosen](PlayerInfo& screen) {
        for (const auto& vo : screen.voList)
            vo->isSelect = vo == chosen;
        DataPort::user->RoleTown(chosen->pet);
        screen.updataUI();
    });
}

void PlayerInfo::onClickChangHero() { heroes->Shown(!heroes->Shown()); }
void PlayerInfo::onClickChangName() { MainController::OpenUI(UIViewName::RESET_NAME); }

void PlayerInfo::OnClickTitles() { MainController::OpenUI(UIViewName::TITLE, { .data = std::string("special") }); }
