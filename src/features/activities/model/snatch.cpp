#include "features/activities/model/snatch.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/texts/language.h"
#include "features/activities/model/activitysnatch.h"
#include "features/activities/model/activitysnatchlog.h"
#include "features/activities/model/plansnatch.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"

using M::Language;

float SnatchGoods::Ratio() const { return max > 0 ? std::min(1.f, float(sold) / float(max)) : 0; }

Snatch::Snatch(Ptr<Base_plan> plan)
    : plan_(std::move(plan))
{
}

namespace {

/// Converts a prize of the activity hall or of a plan. Their rows are different types with the same fields.
template <class Row>
Ptr<SnatchGoods> GoodsOf(const Row& row)
{
    const auto goods = New<SnatchGoods>();
    goods->id = row.id;
    goods->award = row.award;
    goods->price = row.price;
    goods->max = row.max;
    goods->vip = row.vip;
    return goods;
}

/// Converts the log of the activity hall or of a plan, whose entries are different types with the same fields.
template <class Log>
std::vector<SnatchEntry> EntriesOf(const Log& log)
{
    std::vector<SnatchEntry> entries;
    for (const auto& each : log)
        entries.push_back({ each->id, each->name, each->period, each->num, each->content, each->isOpen, each->isGet });
    return entries;
}

}

/// Adds the number of the current draw and the shares sold in it, if the server has sent them.
void Snatch::ReadDraw(SnatchGoods& goods) const
{
    const auto read = [&](const auto& draw) {
        if (!draw)
            return;
        goods.period = draw->period;
        goods.sold = draw->num;
    };
    if (plan_)
        read(DataPort::activityYY->planSnatch->GetDataBuyID(plan_->id, goods.id));
    else
        read(DataPort::activitySnatch->GetDataBuyID(goods.id));
}

std::vector<Ptr<SnatchGoods>> Snatch::Goods() const
{
    std::vector<Ptr<SnatchGoods>> goods;
    if (plan_) {
        for (const std::string& line : values::Split(plan_->property, '\n'))
            goods.push_back(GoodsOf(Base_planSnatch(line)));
    } else {
        for (const auto& row : Rows<Base_activitySnatch>().All())
            goods.push_back(GoodsOf(*row));
    }
    for (const auto& each : goods)
        ReadDraw(*each);
    return goods;
}

std::vector<SnatchEntry> Snatch::Log(bool isMine) const
{
    if (!plan_) {
        const auto& port = *DataPort::activitySnatchLog;
        return EntriesOf(isMine ? port.GetDataMy() : port.GetDataAll());
    }
    auto& port = *DataPort::activityYY->planSnatchLog;
    return EntriesOf(isMine ? port.GetDataMy(plan_->id) : port.GetDataAll(plan_->id));
}

std::string Snatch::LogText(bool isMine) const
{
    std::string text;
    for (const SnatchEntry& entry : Log(isMine)) {
        const std::string outcome = Language::DebugGet(entry.isOpen ? 9039 : 9040); // "Somebody else won.", "Not drawn yet."
        if (!isMine)
            text += Language::DebugGet(9041, { Escaped(entry.name), entry.content, entry.period }); // "Draw {2}: {0} won {1} "
        else if (entry.isGet)
            text += Language::DebugGet(9037, { entry.num, entry.content, entry.period }); // "<color=gold>Draw {2}: {1} is yours! Your…"
        else if (plan_)
            text += Language::DebugGet(9038, { entry.num, entry.content, entry.period, outcome }); // "Draw {2}: {1}. Your shares: {0}…"
        else
            text += Language::DebugGet(9152, { entry.num, entry.content, entry.period }) + outcome + "\n"; // "Draw {2}: {1}. Your…"
    }
    return text;
}

json::object Snatch::Parameters(int32_t goods) const
{
    json::object parameters;
    if (plan_)
        parameters["pid"] = plan_->id;
    if (goods != 0)
        parameters["snid"] = goods;
    return parameters;
}
