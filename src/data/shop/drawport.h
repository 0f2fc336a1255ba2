#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_box;
struct User_box_free;
struct User_box_points;
struct User_box_points_shop;
struct User_box_pump;
struct User_box_show;

/// The player's data about drawing cards: when the next free draw is possible, the goods of the points shop, and additional awards. Names
/// with TW belong to the records `user_box_pump`, `user_box_show`, `user_box_points` and `user_box_points_shop`.
class BoxBag : public Port {
public:
    /// Reads the additional awards that single draws and draws of ten bring.
    void LoadBaseBox(const json::value& value);
    void LoadFree(const json::value& value);
    void Load(const json::value& value);
    void LoadTW(const json::value& value);
    void LoadBoxShowTW(const json::value& value);
    void LoadPointsTW(const json::value& value);
    void LoadPointsShopTW(const json::value& value);
    void Destroy() override { onValueChanged.RemoveAll(); }

    const Ptr<User_box>& GetUser() const { return userBoxData; }
    // Each returns whether one draw is free now: of a hero, of equipment, of a card for the collection, and of a hero according to the
    // record `user_box_pump`.
    bool IsHeroFree() const { return isHeroFree_; }
    bool IsEquipFree() const { return isEquipFree_; }
    bool IsDrawFree() const { return isDrawFree_; }
    bool IsHeroFreeTW() const { return isHeroFreeTW_; }

    /// Opens the dialog to buy tokens that pay for draws, if the shop sells them.
    static void ClickBuyPump(int32_t iid);

    Signal<Ptr<User_box>> onValueChanged;
    Signal<Ptr<User_box_pump>> onValueChangedTW;
    Signal<> onValueChangedShowTW, onValueChangedPointTW, onValueChangedPointShopTW, onValueChangedFree;

    Ptr<User_box_points> boxPointsTW;
    Ptr<User_box_points_shop> boxPointsShopTW;
    Ptr<User_box_free> user_Box_Free;
    std::string onepetstar_get, tenpetstar_get, oneequip_get, tenequip_get; // additional awards for one draw and for ten draws
    Ptr<User_box> userBoxData;
    Ptr<User_box_pump> userBoxDataTW;
    RecordList<User_box_show> userBoxShowTWList;

private:
    template <class Record>
    void CountDown(const std::string& timer, const Ptr<Record>& record, int32_t Record::* left, bool BoxBag::* isFree, const char* mark);

    bool isHeroFree_ = false, isEquipFree_ = false, isDrawFree_ = false, isHeroFreeTW_ = false;
};
