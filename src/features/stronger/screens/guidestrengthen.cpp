#include "features/stronger/screens/guidestrengthen.h"

#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/stronger/port.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(GuideStrengthenController, img_rank, txt_fight, txt_lv, txt_myFight, img_curRank, tableViewSelect, tableViewGoTo,
    tableViewProgress, OnPickNode)
DESCRIBE(GuideStrengthenOpenCell, indent, background, txt_info, arrow)
DESCRIBE(GuideStrengthenGoToCell, txt_name, txt_info, img_icon, btn_wayTo, OnClickGoTo)
DESCRIBE(GuideStrengthenProgressCell, txt_name, txt_progress, img_icon, img_progress, slider, spr_progress, OnClickGoTo)

namespace {

/// Returns the picture of a row, which the number in its `icon` determines.
std::string IconOf(const Base_guide_node& row)
{
    static constexpr const char* shapes[] = { "trophy", "hero", "sword", "forge", "skill", "star", "scroll", "crystal", "mount", "friends",
        "coin", "action", "market", "quest", "tower", "flame", "ore" };
    return fmt::format("guide/{}/{}", row.icon, shapes[values::ParseInt(row.icon) % std::size(shapes)]);
}

int32_t PlayerLevel() { return DataPort::user->data->lv; }

}

void GuideStrengthenController::OnBeforeShow()
{
    nodes_ = GuideNodes::Open();
    ShowPower();
    if (const GuideNodes::Rows areas = nodes_.Areas(); !areas.empty())
        area_ = areas.front();
    part_ = nullptr;
    ShowAreas();
    ShowAdvice();
}

void GuideStrengthenController::OnRecordsChanged()
{
    ShowPower();
    ShowAdvice();
}

void GuideStrengthenController::OnDestroy()
{
    if (DataPort::guideStrengthen)
        DataPort::guideStrengthen->ClearGRADE_TEXT();
}

void GuideStrengthenController::ShowPower()
{
    const int32_t lv = PlayerLevel();
    txt_myFight->text = std::to_string(User_pet::UserFightPower());
    txt_lv->text = M::Language::DebugGet(18219, { int64_t(lv) }); // "Recommended for level {0}"
    txt_fight->text = values::Shown(DataPort::guideStrengthen->GetRecommendGradePower(GuideStrengthenType::strengthen, lv));
    img_curRank->src = img_rank.at(DataPort::guideStrengthen->GetGrade(GuideStrengthenType::strengthen, lv));
}

/// Lists the areas and, below the chosen one, its parts.
void GuideStrengthenController::ShowAreas()
{
    std::vector<Ptr<GuideLine>> lines;
    for (const auto& area : nodes_.Areas()) {
        const GuideNodes::Rows parts = nodes_.PartsOf(*area);
        lines.push_back(New<GuideLine>(GuideLine { area, area == area_, !parts.empty() }));
        if (area != area_)
            continue;
        if (!part_ && !parts.empty())
            part_ = parts.front();
        for (const auto& part : parts)
            lines.push_back(New<GuideLine>(GuideLine { part, part == part_ }));
    }
    tableViewSelect->Rows(lines);
}

void GuideStrengthenController::ShowAdvice()
{
    const Ptr<Base_guide_node> chosen = part_ ? part_ : area_;
    const GuideNodes::Rows advice = chosen ? nodes_.AdviceOf(*chosen) : GuideNodes::Rows();
    const bool isProgress = area_ && area_->orderNum == GuideNodes::Progress;
    tableViewProgress->Shown(isProgress);
    tableViewGoTo->Shown(!isProgress);
    (isProgress ? tableViewProgress : tableViewGoTo)->Rows(advice);
}

void GuideStrengthenController::OnPickNode(int32_t row)
{
    const Ptr<Base_guide_node> node = tableViewSelect->Rows().at(row).Record<GuideLine>()->node;
    if (node == area_ || node == part_)
        return;
    if (node->type == GuideNodes::Area)
        area_ = node;
    part_ = node->type == GuideNodes::Part ? node : nullptr;
    ShowAreas();
    ShowAdvice();
}

void GuideStrengthenOpenCell::UpdateUI()
{
    const bool isPart = data->node->type == GuideNodes::Part;
    indent->Shown(isPart);
    background->frame = data->isChosen ? "tabon" : "tab";
    txt_info->text = data->node->name;
    txt_info->font = isPart ? "menu" : "strong";
    arrow->Shown(data->hasParts);
    arrow->turn = data->isChosen ? 90 : 0;
}

void GuideStrengthenGoToCell::UpdateUI()
{
    txt_name->text = data->name;
    txt_info->text = data->info;
    img_icon->src = IconOf(*data);
    btn_wayTo->Shown(!data->wayTo.empty() && data->wayTo != "none");
}

void GuideStrengthenGoToCell::OnClickGoTo() { DataPort::guideStrengthen->WayToView(*data); }

void GuideStrengthenProgressCell::UpdateUI()
{
    static constexpr const char* colors[] = { "#ff8484ff", "#ffba5fff", "#81e25bff", "#fff09cff" };
    const int32_t best = static_cast<int32_t>(std::size(colors)) - 1; // The overall power has one more grade than there are colours here.
    const int32_t grade = std::min(DataPort::guideStrengthen->GetGrade(GuideAspect(*data), PlayerLevel()), best);
    txt_name->text = data->name;
    txt_progress->text = fmt::format("<color={}>{}</color>", colors[grade], DataPort::guideStrengthen->GRADE_TEXT().at(grade));
    img_progress->src = spr_progress.at(grade);
    img_icon->src = IconOf(*data);
    slider->value = std::min(GuideRatio(*data), 1.f);
}

void GuideStrengthenProgressCell::OnClickGoTo()
{
    if (data->openid != -1 && !OpenFunc::IsOpen(data->openid)) // -1: always open
        return TipPort::ViewSys(M::Language::DebugGet(9)); // "Not open yet."
    DataPort::guideStrengthen->WayToView(*data);
}
