#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

/// What somebody says in a talk of bubbles.
struct TalkPoPoVo {
    bool isLeft = true;
    std::string text;
};

class TalkPoPoCell : public UIDataController<TalkPoPoVo> {
private:
    void UpdateUI() override { txt->text = data->text; }

    Ref<Label> txt;
};

/// Speech bubbles below each other, on the left and on the right. The newest one is in sight.
class TalkPoPo : public List {
public:
    void addOneData(bool isLeft, const std::string& text);

private:
    void OnCreate() override;
    void setMoveY();

    std::vector<Ptr<TalkPoPoVo>> list_;
};
