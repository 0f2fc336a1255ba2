#pragma once

#include "data/ports/newthings.h"
#include "platform/any.h"
#include "platform/ui/widgets.h"

class CommonCell;
struct User_equip;
struct User_item;

/// Of new pieces of equipment, the best of each type that is better than what is worn.
std::vector<Ptr<User_equip>> WorthWearing(const std::vector<Ptr<User_equip>>& gained, const std::vector<Ptr<User_equip>>& worn);

/// On the main screen: tells of new things that can be worn, used or put together at once, one after the other.
class TipGetNewItem : public Column {
public:
    /// The player is about to use the same things elsewhere.
    static void ClearData();

    void OnClickBtn();
    void OnClickCloseUI() { CheckHandle(); }

private:
    void OnCreate() override;
    void OnEnable() override;
    template <class Record> void Listen(NewThings<Record>& things);
    void Take(const std::vector<Any>& things, TipType type);
    /// Items of one kind are counted together.
    bool Merge(const Ptr<User_item>& item);
    void OnUserChanged();
    void CheckHandle();
    /// Returns whether the player can still do with a thing what is offered.
    static bool IsWorthIt(const Any& thing);
    void ShowHandle(const Any& thing);
    void Compose(const std::string& request, const std::string& key, int32_t id);

    Ref<CommonCell> cell;
    Ref<Label> txt_name;
    Ref<Button> btn;
    std::vector<std::pair<TipType, std::vector<Any>>> queue_; // the kinds in the order they came
    Any nowData;
};
