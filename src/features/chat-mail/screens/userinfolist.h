#pragma once

#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A player whose character in town was touched.
struct UserInfoListCellVo {
    std::string uid;
    PlayerOfRow player;
};

class UserInfoListCell : public UIDataController<UserInfoListCellVo> {
private:
    void UpdateUI() override { player->Show(data->player); }

    Ref<PlayerRow> player;
};

/// A list of all players whose characters stood where the player has touched the town. It is opened with their ids.
class UserInfoList : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnDestroy() override;
    void AddRow(const json::object& reply);
    void OnPick(int32_t row);

    Ref<List> list;
    std::vector<Ptr<UserInfoListCellVo>> rows_;
};
