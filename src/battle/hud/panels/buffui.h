#pragma once

#include "platform/ui/widgets.h"

struct Base_skill_buff;

namespace M {

namespace Buff {
class BaseBuff;
class BuffController;
}

namespace Battle {

class BuffUIController;

/// The picture of a buff. A tap shows an explanation.
class BuffUIItem : public Component {
public:
    void SetData(Ref<BuffUIController> controller, Ptr<Base_skill_buff> buff, const std::string& picture, bool isGood);
    void OnClick();

    Ptr<Base_skill_buff> buff;
    int32_t lv = 1; // level of the skill that the buff comes from
    Ref<Image> img;

private:
    Ref<BuffUIController> controller_;
};

/// Explains what a buff does and how long it lasts.
class BuffUITip : public Component {
public:
    void SetData(const BuffUIItem& item, float seconds);

private:
    Ref<Image> buffIcon;
    Ref<Label> buffName, buffInfo;
};

/// Shows the buffs of the player's hero, with one picture for each row of base_skill_buff whose type has a picture.
class BuffUIController : public Component {
public:
    /// Updates the pictures for a fighter's buffs. Must be called in each frame.
    void SetData(const std::shared_ptr<Buff::BuffController>& buffs);
    /// Lets the next update show an explanation of this buff.
    void ShowTip(const Ref<BuffUIItem>& item);

    float tipDuration = 5; // seconds for which an explanation is visible

private:
    void RemoveItem(const Ref<BuffUIItem>& item);
    void CreateItem(const Buff::BaseBuff& buff);
    void RemoveTip();
    Ref<BuffUIItem> ContainsItem(int32_t buffId) const;

    Ref<Widget> gridTrans;
    Ref<BuffUITip> tip;
    std::vector<Ref<BuffUIItem>> useItemList_, spareItemList_;
    Ref<BuffUIItem> tipItem_;
    double tipStartTime_ = 0;
};

}

}
