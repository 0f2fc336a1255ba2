#include "features/guild/screens/activitycell.h"

#include "data/dots/redlooks.h"
#include "data/texts/language.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(Guild_ActivityCell, img_bg, txt_name, txt_info, redNode, sp_Activity, OnClickBtn)

namespace {

enum Activity : int32_t { Devotion = 1, Enemy = 3 };

}

void Guild_ActivityCell::UpdateUI()
{
    const size_t picture = size_t(std::max(1, values::ParseInt(data->sprite))) - 1;
    img_bg->src = picture < sp_Activity.size() ? sp_Activity[picture] : "func/guild";
    txt_name->text = data->name;
    txt_info->text = data->info;
    UpdateRedMessage(data->activityid);
}

void Guild_ActivityCell::UpdateRedMessage(int32_t activity)
{
    const char* node = activity == Devotion ? "root/guild/act/devote" : activity == Enemy ? "root/guild/act/enemy" : nullptr;
    redNode->Shown(node);
    if (node)
        redNode->SetNodeName(node);
}

void Guild_ActivityCell::OnClickBtn()
{
    const int32_t activity = data->activityid; // a copy, because opening the view may destroy this card
    if (data->viewName.empty())
        TipPort::ViewSys(M::Language::DebugGet(197)); // "This hero can only be found elsewhere."
    else
        MainController::OpenUI(data->viewName);
    RedOnClickFunc(activity);
}

/// Removes the red dot of the devotion until tomorrow, since it is only a daily reminder.
void Guild_ActivityCell::RedOnClickFunc(int32_t activity)
{
    if (activity == Devotion)
        RedMessage::LookedToday("guildLookDevote");
}
