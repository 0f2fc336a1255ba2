#include "ui/common/things/itemuse.h"

#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/widget.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/awards/geteffect.h"
#include "ui/common/awards/tipgetnewitem.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

namespace itemuse {

namespace {

std::string AwardsOf(const json::object& reply) { return values::TextIn(reply, "addWards"); }

/// Closes a tip by its name, unless the tip was destroyed: another one may have that name then.
void Close(Component& tip)
{
    if (Ref<Component>(tip))
        UIViewSwitcher::SetState(tip.object->name, ViewState::Hide);
}

}

bool CanUse(const User_item& item)
{
    const json::object& property = item.BaseItem()->propertyData();
    return property.contains("open") || values::TextIn(property, "useType") == "box";
}

std::string PlaceOf(const User_item& item)
{
    const json::object& property = item.BaseItem()->propertyData();
    return property.contains("open") || property.contains("useType") ? "" : values::TextIn(property, "jump");
}

void GoTo(const std::string& place)
{
    const size_t comma = place.find(',');
    if (place == "exp")
        MainController::OpenUI(UIViewName::HEROPET);
    else if (comma == place.npos)
        MainController::OpenUI(place);
    else
        MainController::OpenUI(place.substr(0, comma), { .data = values::ParseInt(place.substr(comma + 1)) });
}

bool HasEnough(const User_item& item, int32_t tooFewText)
{
    const json::object& property = item.BaseItem()->propertyData();
    if (values::TextIn(property, "useType") != "compose" || !property.contains("neednum")
        || item.num >= values::ParsedInt(property.at("neednum")))
        return true;
    TipPort::ViewSys(M::Language::DebugGet(tooFewText));
    return false;
}

void Use(const User_item& item, bool all, Component& tip)
{
    TipGetNewItem::ClearData(); // the tip for new things may offer the same one
    (all ? ItemPort::UseItemOneKey : ItemPort::UseItemOneBox)(item.id, tip, [tip = Keep<Component>(tip)] { Close(*tip); });
}

void Compose(const std::string& request, const std::string& key, int32_t id, Component& tip)
{
    TipGetNewItem::ClearData();
    Request(request, { { key, id } }).Finishes().Send(tip, [](Component& tip, const json::object& reply) {
        const std::string awards = AwardsOf(reply);
        if (awards.empty())
            return;
        TipGetNewItem::ClearData(); // the result is shown here, so it needn't be offered as a new thing
        TipPort::ViewAwardList(awards);
        Close(tip);
        ShowGetEffect(awards);
    });
}

}
