#pragma once

#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A player whose figure was tapped.
struct UserInfoListCellVo {
    std::string uid;
    PlayerOfRow player;
};

class UserInfoListCell : public UIDataController<UserInfoListCellVo> {
private:
    void UpdateUI() override { player->Show(data->player); }

    Ref<PlayerRow> player;
};

/// The players whose figures stood where the town was tapped. It opens with their uids.
class UserInfoList : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnDestroy() override;
    void AddRow(const json::object& reply);
    void OnPick(int32_t row);

    Ref<List> list;
    std::vector<Ptr<UserInfoListCellVo>> rows_;
};
