#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class RedNodeController;

/// One activity of the guild.
struct Guild_ActivityCellVo {
    int32_t activityid = -1;
    std::string sprite, name, info, viewName;
};

/// A card with an activity of the guild and its red dot. Pressing it opens the activity.
class Guild_ActivityCell : public UIDataController<Guild_ActivityCellVo> {
public:
    void UpdateUI() override;

private:
    void OnClickBtn();
    void RedOnClickFunc(int32_t activity);
    void UpdateRedMessage(int32_t activity);

    Ref<Image> img_bg;
    Ref<Label> txt_name, txt_info;
    Ref<RedNodeController> redNode;
    std::vector<std::string> sp_Activity; // the pictures of the activities; the index is the activity's number in the table
};
