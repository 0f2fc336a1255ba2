#include "boot/cover/serverlist.h"

#include "core/languagecoverdata.h"
#include "platform/gameobject.h"
#include "platform/values/members.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(CellServerV2, txtName, txtZone, txt_status, txtRoleLv, imgRole, OnClickServer)
DESCRIBE(CellServer, txtName, txtZone, status1, status2, OnClick)
DESCRIBE(ServerListUI, tabCtrl, txtTitleAll, list, cellMyLastTime, objMyLast, OnTab, OnClickClose)

namespace {

std::string Cover(int32_t id) { return LanguageCoverData::GetCover(id); }

/// Returns the text with the number of a server: its "o" if it has one, otherwise its id.
std::string ZoneOf(const json::object& server)
{
    return LanguageCoverData::GetCover(87, { values::TextIn(server, server.contains("o") ? "o" : "id") }); // "Zone {0}"
}

}

CellServerV2_VO::CellServerV2_VO(
    json::object server, std::string last, const Roles& roles, std::function<void(const json::object&)> onClick)
    : data(std::move(server))
    , name(values::TextIn(data, "name"))
    , status(values::TextIn(data, "isNew", "-1"))
    , Zone(ZoneOf(data))
    , lastTimeID(std::move(last))
    , onClick(std::move(onClick))
{
    const auto role = roles.find(values::ParsedInt(data.at("id")));
    if (role == roles.end())
        return;
    career = values::ParsedInt(role->second.at("career"));
    if (career > 0)
        lv = values::ParsedInt(role->second.at("lv"));
}

bool CellServerV2_VO::IsLastTime() const { return lastTimeID == values::TextIn(data, "id"); }

void CellServerV2::UpdateUI()
{
    txtName->text = data->name;
    txtZone->text = data->Zone;
    txt_status->text = data->status == "0" ? "<color=#FF9160>" + Cover(146) + "</color>" // "Full"
        : data->status == "1"              ? "<color=#BEEC55>" + Cover(145) + "</color>" // "Open"
                                           : "";
    const bool hasRole = data->lv != -1 && data->career > 0;
    imgRole->Shown(hasRole);
    txtRoleLv->Shown(hasRole);
    if (hasRole) {
        imgRole->src = GetRole(data->career);
        txtRoleLv->text = std::to_string(data->lv);
    }
}

std::string CellServerV2::GetRole(int32_t career)
{
    constexpr int32_t singer = 3000;
    return career == singer ? "icon/head/singerhero" : "icon/head/keeperhero";
}

void CellServerV2::OnClickServer()
{
    if (data)
        data->onClick(data->data);
}

void CellServer::SetData(const json::object& server)
{
    data = server;
    txtName->text = server.empty() ? Cover(3) : values::TextIn(server, "name"); // "Tap to choose a server"
    txtZone->text = server.empty() ? "" : ZoneOf(server);
    SetCurStatus(values::TextIn(server, "isNew", "-1"));
}

/// Shows a green mark for a new server ("1"), a red one for an older server ("0"), and none for other values.
void CellServer::SetCurStatus(std::string_view value)
{
    status1->Shown(value == "1");
    status2->Shown(value == "0");
}

void ServerListUI::SetData(std::vector<Ptr<CellServerV2_VO>> rows)
{
    listDataAll = std::move(rows);
    if (object->ActiveInScene())
        OnBeforeShow();
}

void ServerListUI::OnStart() { cellMyLastTime->delegateOnSelect.Add(*this, &ServerListUI::OnClickLast); }

void ServerListUI::OnClickLast(const json::object& server)
{
    for (const auto& row : listDataAll)
        if (row->data == server)
            return row->onClick(server);
}

/// Opens the page with the player's own servers, if there are any.
void ServerListUI::OnBeforeShow()
{
    const bool hasRoles = std::ranges::any_of(listDataAll, [](const auto& row) { return row->lv > 0; });
    for (const auto& row : listDataAll)
        if (row->IsLastTime())
            cellMyLastTime->SetData(row->data);
    tabCtrl->Shown(hasRoles);
    objMyLast->Shown(hasRoles);
    tabCtrl->Chosen(hasRoles ? 0 : 1);
    OnTab(tabCtrl->Chosen());
}

void ServerListUI::OnClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }

/// Shows the player's own servers (page 0) or all servers.
void ServerListUI::OnTab(int32_t page)
{
    currPage = page;
    txtTitleAll->text = Cover(page == 0 ? 169 : 170); // "Where you have played", "All servers"
    UpdateUI();
}

void ServerListUI::UpdateUI()
{
    std::vector<Ptr<CellServerV2_VO>> rows;
    for (const auto& row : listDataAll)
        if (currPage == 1 || row->lv > 0) // page 1 has all servers, and page 0 those on which the player has a character
            rows.push_back(row);
    list->Rows(rows);
    list->Offset(0);
}
