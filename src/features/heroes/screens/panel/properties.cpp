#include "features/heroes/screens/panel/properties.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "features/heroes/screens/panel/heroupexp.h"
#include "game/uiviewname.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/expbar.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(HeroPetProperty, feeding, calling, values, progress, txtInfo, txtSource, btnCall, objRole, expProg, OnClickCall, OnClickMission,
    OnClickFight, OnClickJumpToWuLing)

/// Shows the hero's attributes, together with potions to feed him, the experience of a main role, or the cards that are needed to summon
/// him.
void HeroPetProperty::UpdateUI()
{
    const auto row = data->BasePet();
    const bool isHere = data->lv > 0;
    feeding->Shown(isHere && !data->IsRole());
    calling->Shown(!isHere);
    values->Parent()->Shown(!feeding->Shown());
    objRole->Shown(data->IsRole());
    expProg->Shown(data->IsRole());
    if (feeding->Shown())
        return feeding->SetData(data);
    values->Show(data->Property());
    txtInfo->text = row->info;
    if (data->IsRole()) {
        expProg->levelOf
            = [hero = data](int64_t) { return ExpBar::Level { hero->lv, 0, hero->lv < GameConfig::PET_LV_MAX ? hero->LvExpMax() : 0 }; };
        return expProg->Show(data->LvExp());
    }
    const auto own = DataPort::pet->GetUserPetPID(row->id);
    const int32_t cards = own ? own->card : 0;
    progress->value = row->need > 0 ? std::min(1.f, float(cards) / float(row->need)) : 1;
    progress->text = fmt::format("{}/{}", cards, row->need);
    txtSource->text = row->source;
    const bool canCall = cards >= row->need;
    btnCall->frame = canCall ? "gold" : "quiet";
    btnCall->text = M::Language::DebugGet(canCall ? "heroes/summon" : "heroes/findcards");
}

/// Summons the hero, or shows where to get its cards.
void HeroPetProperty::OnClickCall()
{
    const auto row = data->BasePet();
    if (!HeroPetCard::Summon(row))
        HeroPetCard::SourceJump(*row);
}

void HeroPetProperty::OnClickMission() { MainController::OpenUI(UIViewName::MISSION, { .data = std::string("missionDaily") }); }
void HeroPetProperty::OnClickFight() { MainController::OpenUI(UIViewName::SELECTCOPY); }
void HeroPetProperty::OnClickJumpToWuLing() { MainController::OpenUI(UIViewName::WULIN); }
