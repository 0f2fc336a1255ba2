#include "features/guild/screens/setting.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "net/request.h"
#include "platform/ui/templates.h"

DESCRIBE(Guild_Setting, tickAutio, tickHand, txtPower, txtLv, OnClickClose, OnAutomatic, OnByHand, OnChangePower, OnChangeLv)

namespace {

/// Removes everything but digits from a text, and shortens it to `most` digits.
void KeepDigits(std::string& typed, size_t most)
{
    std::erase_if(typed, [](char letter) { return letter < '0' || letter > '9'; });
    typed.resize(std::min(typed.size(), most));
}

}

void Guild_Setting::Show(Ref<GameObject> parent)
{
    if (parent)
        templates.Make("GuildSetting", *parent->Find<Widget>());
}

void Guild_Setting::OnStart()
{
    const auto& guild = DataPort::guild->userGuild;
    if (!guild)
        return object->Destroy();
    oldAuto = guild->isAuto;
    oldPower = std::to_string(guild->fightclaim);
    oldLV = std::to_string(guild->lvclaim);
    tickAutio->On(oldAuto);
    tickHand->On(!oldAuto);
    txtPower->text = oldPower;
    txtLv->text = oldLV;
}

void Guild_Setting::OnAutomatic(bool isOn) { tickHand->On(!isOn); }
void Guild_Setting::OnByHand(bool isOn) { tickAutio->On(!isOn); }
void Guild_Setting::OnChangePower() { KeepDigits(txtPower->text, 8); }
void Guild_Setting::OnChangeLv() { KeepDigits(txtLv->text, 2); }

/// Sends the changed conditions, if there are any, and closes the dialog.
void Guild_Setting::OnClickClose()
{
    // An empty field means 0.
    const std::string lv = txtLv->text.empty() ? "0" : txtLv->text, power = txtPower->text.empty() ? "0" : txtPower->text;
    const auto& guild = DataPort::guild->userGuild;
    if (!guild || (lv == oldLV && power == oldPower && tickAutio->On() == oldAuto))
        return object->Destroy();
    json::object changes { { "gid", guild->id } };
    if (lv != oldLV)
        changes["lv"] = lv;
    if (power != oldPower)
        changes["fight"] = power;
    if (tickAutio->On() != oldAuto)
        changes["auto"] = tickAutio->On() ? 1 : 0;
    Request("Guild.changeClaim", std::move(changes)).Send(*this, [](Guild_Setting& panel) { panel.object->Destroy(); });
}
