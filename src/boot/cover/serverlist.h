#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <map>

/// One game server from the world server's list, and the player's role there.
struct CellServerV2_VO {
    /// The player's roles, each with "career" and "lv"; the key is the id of the server.
    using Roles = std::map<int32_t, json::object>;

    CellServerV2_VO(json::object server, std::string lastTimeID, const Roles& roles, std::function<void(const json::object&)> onClick);
    bool IsLastTime() const;

    json::object data;
    std::string name;
    std::string status; // "0" and "1" are shown as a word, "-1" isn't shown
    std::string Zone;
    int32_t career = -1, lv = -1; // -1 if the player has no role there
    std::string lastTimeID;
    std::function<void(const json::object&)> onClick;
};

/// A row of the list.
class CellServerV2 : public UIDataController<CellServerV2_VO> {
private:
    void UpdateUI() override;
    void OnClickServer();
    /// Returns the picture for a role's career.
    static std::string GetRole(int32_t career);

    Ref<Label> txtName, txtZone, txt_status, txtRoleLv;
    Ref<Image> imgRole;
};

/// Shows the server that is selected now. A click opens the list.
class CellServer : public Component {
public:
    /// Shows this server. An empty object means that none is selected.
    void SetData(const json::object& server);

    /// Empty if no server is selected.
    json::object data;
    Signal<json::object> delegateOnSelect;

private:
    void SetCurStatus(std::string_view value);
    void OnClick() { delegateOnSelect(data); }

    Ref<Label> txtName, txtZone;
    Ref<Widget> status1, status2;
};

/// The list of servers. One page shows all, another only those where the player has a role.
class ServerListUI : public UIViewController<> {
public:
    void SetData(std::vector<Ptr<CellServerV2_VO>> rows);

private:
    void OnStart() override;
    void OnBeforeShow() override;
    void OnTab(int32_t page);
    void UpdateUI();
    void OnClickLast(const json::object& server);
    void OnClickClose();

    std::vector<Ptr<CellServerV2_VO>> listDataAll;
    int32_t currPage = 0; // 0 is the page with the player's own servers

    Ref<Tabs> tabCtrl;
    Ref<Label> txtTitleAll;
    Ref<List> list;
    Ref<CellServer> cellMyLastTime;
    Ref<Widget> objMyLast;
};
