#include "features/heroes/screens/starparts/herostarinfo.h"

#include "core/game/func.h"
#include "data/ports/dataport.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "features/heroes/model/petstarport.h"
#include "net/request.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(TipHeroStarGroupInfo, card, txtName, txtWorn, txtProperty, txtGetWay)
DESCRIBE(TipHeroStarInfo, cell, txtName, txtInfo, txtSet, values, buttons, btnEquip, btnRefine, OnClickEquip, OnClickRefine)

std::string SetTexts(const Base_pet& hero, int32_t worn, std::string_view between)
{
    std::vector<std::string> lines;
    for (const auto& [needed, info] :
        { std::pair(2, hero.twosuit_info), std::pair(4, hero.foursuit_info), std::pair(6, hero.sixsuit_info) }) {
        if (!info.empty())
            lines.push_back(worn >= needed ? fmt::format("<color=gold>{}</color>", info) : info);
    }
    return fmt::format("{}", fmt::join(lines, between));
}

void TipHeroStarGroupInfo::UpdateUI()
{
    const auto hero = data->dataBase->basePet();
    card->Data(hero);
    txtName->text = Func::ColorQuality(hero->name, data->dataBase->quality);
    txtWorn->text = M::Language::DebugGet("heroes/worn", { int64_t(data->num) });
    txtProperty->text = SetTexts(*hero, data->num, "\n\n");
    txtGetWay->text = hero->source.empty() ? "" : M::Language::DebugGet("heroes/obtain", { hero->source });
}

void TipHeroStarInfo::UpdateUI()
{
    const auto& row = data->data;
    const int32_t lv = data->dataUser ? data->dataUser->refine_lv : 0;
    const auto hero = DataPort::pet->SelectFirstBase(row->pid);
    cell->Data(data->dataUser ? New<CommonCellData>(data->dataUser) : New<CommonCellData>(row));
    txtName->text = Func::ColorQuality(lv > 0 ? fmt::format("{} +{}", row->name, lv) : row->name, row->quality);
    txtInfo->text = row->info;
    txtSet->text = hero ? hero->name : "";
    values->Show(PetStarPort::subJs(row->PropertyBuyLv(lv), StarProperty::Add));
    buttons->Shown(data->type != TipHeroStarInfoVO::Row);
    btnEquip->text = M::Language::DebugGet(data->type == TipHeroStarInfoVO::Inlaid ? "heroes/takeoff" : "heroes/puton");
}

void TipHeroStarInfo::OnClickEquip()
{
    Request("PetSatr.equip", { { "type", data->type == TipHeroStarInfoVO::Inlaid ? 0 : 1 }, { "id", data->dataUser->id } })
        .Locks(btnEquip)
        .Send(*this, [](TipHeroStarInfo& tip) { tip.OnBackKey(); });
}

void TipHeroStarInfo::OnClickRefine()
{
    const auto part = data->dataUser;
    OnBackKey();
    MainController::OpenUI(UIViewName::HEROSTAR_REFINE, { .data = part, .isAdd = true });
}
