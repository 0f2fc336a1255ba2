#include "features/guild/screens/addition.h"

#include "data/base/dataport.h"
#include "data/guild/personalrecords.h"
#include "data/guild/researchport.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "features/guild/model/research.h"
#include "features/guild/screens/science.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(GuildAdditionProperty, img_property, txt_property_name, txt_property_lv)
DESCRIBE(GuildAdditionController, guildAdditionProperties, PlaneAdditionProperty, txt_property_info, txt_next_property_info, txt_nextLv,
    txt_maxLv, txt_consume1, txt_consume2, img_consume_spr1, img_consume_spr2, effects, btnContribute, OnPick, OnClickBtnContribute)

using M::Language;

void GuildAdditionProperty::UpdateUI()
{
    DataPort::func->IconGuild(img_property, data->sprite_name);
    txt_property_name->text = data->property_name;
    txt_property_lv->text = Language::DebugGet(68, { data->lv }); // "Lv. {0}"
    if (row >= 0) // a cell outside of the list has no row and no frame
        frame = isChosen ? "cardon" : "card";
}

void GuildAdditionController::SetData()
{
    entries_.clear();
    for (const auto& own : DataPort::sciencePerson->UserSciencePerson()->ListUserPerson) {
        const auto row = own->BaseData();
        const auto level = Research::LevelRow(own->lv);
        if (row)
            entries_.push_back(New<GuildAdditionPropertyVo>(
                GuildAdditionPropertyVo { row->urlPic, row->name, own->lv, own->sort, level ? level->cost : "" }));
    }
    guildAdditionProperties->Rows(entries_);
    if (entries_.empty())
        return;
    const auto old = std::exchange(currGuildAdditionPropertyVo, nullptr);
    const auto same = std::ranges::find_if(entries_, [&](const auto& entry) { return old && entry->sort == old->sort; });
    SetPlaneShow(same != entries_.end() ? *same : entries_.front());
}

void GuildAdditionController::OnPick(int32_t index)
{
    if (size_t(index) < entries_.size())
        SetPlaneShow(entries_[size_t(index)]);
}

/// Shows an entry of the list in detail: its effect now, at the next level, and what that level costs.
void GuildAdditionController::SetPlaneShow(const Ptr<GuildAdditionPropertyVo>& vo)
{
    currGuildAdditionPropertyVo = vo;
    PlaneAdditionProperty->Data(vo);
    guildAdditionProperties->Chosen(int32_t(std::ranges::find(entries_, vo) - entries_.begin()));
    const auto row
        = DataPort::sciencePerson->BaseSciencePerson.First([&](const Base_science_person& each) { return each.sort == vo->sort; });
    ShowEffects(row ? row->info : "");
    ShowCost();
    txt_maxLv->text = Language::DebugGet(18052, { Research::TopLevel() }); // "Highest level: {0}"
}

/// Shows the effect of the chosen entry at its level and at the next one. `info` is the description with places for the numbers.
void GuildAdditionController::ShowEffects(const std::string& info)
{
    const GuildAdditionPropertyVo& vo = *currGuildAdditionPropertyVo;
    const auto now = Research::LevelRow(vo.lv), next = Research::LevelRow(vo.lv + 1);
    const std::string gains
        = now ? Research::Gains(*now, vo.sort, /*isShare=*/false) + Research::Gains(*now, vo.sort, /*isShare=*/true) : "";
    txt_property_info->text = Research::Effect(info, now && gains.empty() ? "0" : gains, "");
    const int32_t guildLv = Research::ObstaclesAt(vo.lv).guildLv;
    txt_nextLv->text = next ? Language::DebugGet(68, { vo.lv + 1 }) : Language::DebugGet(61); // "Lv. {0}", "Highest level"
    txt_next_property_info->text = !next ? ""
        : guildLv > 0                    ? "<color=red>" + Language::DebugGet(18216, { guildLv }) + "</color>" // "The guild must reach…"
                                         : Research::Effect(info,
                                               Research::Gains(*next, vo.sort, /*isShare=*/false) + Research::Gains(*next, vo.sort, /*isShare=*/true), "");
}

/// Shows the price of the next level, or 0 at the highest level.
void GuildAdditionController::ShowCost()
{
    const auto next = Research::LevelRow(currGuildAdditionPropertyVo->lv + 1);
    const std::vector<std::string> costs = values::Split(next ? next->cost : currGuildAdditionPropertyVo->cost);
    const auto show = [&](size_t i, Image& picture, Label& count) {
        const std::string cost = i < costs.size() ? costs[i] : "";
        picture.src = cost.empty() ? "" : DataPort::func->MoneyIcon(std::string(values::Entry(cost, 0, ':')));
        count.text = next ? std::string(values::Entry(cost, 1, ':')) : "0";
    };
    show(0, *img_consume_spr2, *txt_consume2);
    show(1, *img_consume_spr1, *txt_consume1);
    btnContribute->grey = !next;
}

/// Learns the next level of the chosen entry, or tells what the player lacks for it.
void GuildAdditionController::OnClickBtnContribute()
{
    if (!currGuildAdditionPropertyVo)
        return;
    const Research::Obstacles obstacles = Research::ObstaclesAt(currGuildAdditionPropertyVo->lv);
    if (obstacles.isTop)
        return TipPort::ViewSys(Language::DebugGet(18053)); // "There is nothing more to learn here."
    if (obstacles.guildLv > 0)
        return TipPort::ViewSys(Language::DebugGet(18216, { obstacles.guildLv })); // "The guild must reach level {0} first."
    if (obstacles.lacksStrength)
        return TipPort::ViewSys(Language::DebugGet(18054)); // "Not enough study points."
    if (!obstacles.lackedMoney.empty())
        return TipPort::ViewSys(Language::DebugGet(obstacles.lackedMoney == "consCoin" ? 382 : 62)); // "Not enough…", "Not enough…"
    Request("Guild.updatePlv", { { "index", currGuildAdditionPropertyVo->sort } })
        .Repeatedly()
        .Send(*this, [](GuildAdditionController& page) {
            page.SetData();
            page.world.Get<audio::Mixer>().Play("RunesUp");
            ShowLearned(*page.effects);
            TipPort::ViewSys(Language::DebugGet(18055)); // "You have learnt something."
        });
}
