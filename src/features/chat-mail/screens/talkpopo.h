#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One speech bubble of a dialogue.
struct TalkPoPoVo {
    bool isLeft = true;
    std::string text;
};

class TalkPoPoCell : public UIDataController<TalkPoPoVo> {
private:
    void UpdateUI() override { txt->text = data->text; }

    Ref<Label> txt;
};

/// A dialogue of speech bubbles on the left and on the right. It scrolls to the latest one.
class TalkPoPo : public List {
public:
    void addOneData(bool isLeft, const std::string& text);

private:
    void OnCreate() override;
    void setMoveY();

    std::vector<Ptr<TalkPoPoVo>> list_;
};
