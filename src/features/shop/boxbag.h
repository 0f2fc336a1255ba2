#pragma once

#include "data/ports/port.h"
#include "data/records/recordlist.h"

struct User_box;
struct User_box_free;
struct User_box_points;
struct User_box_points_shop;
struct User_box_pump;
struct User_box_show;

/// Card draws: free ones, showcases and points.
class BoxBag : public Port {
public:
    void Load(const json::value& value);
    void LoadTW(const json::value& value);
    void LoadBoxShowTW(const json::value& value);
    void LoadPointsTW(const json::value& value);
    void LoadPointsShopTW(const json::value& value);
    void LoadFree(const json::value& value);

    Signal<> onValueChanged, onValueChangedPump, onValueChangedShow, onValueChangedPoints, onValueChangedPointsShop, onValueChangedFree;
    Ptr<User_box> userBox;
    Ptr<User_box_pump> userBoxPump;
    RecordList<User_box_show> queueShow;
    Ptr<User_box_points> userBoxPoints;
    Ptr<User_box_points_shop> userBoxPointsShop;
    Ptr<User_box_free> user_Box_Free;
};
