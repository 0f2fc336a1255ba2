#pragma once

#include "platform/data.h"
#include "platform/ui/widgets.h"

class CommonCell;

/// A floor, and perhaps the friend who stands there.
struct TowerCellLayerVO {
    TowerCellLayerVO() = default;
    /// A friend on the floor that the friend has reached.
    explicit TowerCellLayerVO(const json::object& row);
    /// Another floor, with the same friend if there is one.
    TowerCellLayerVO(const Ptr<TowerCellLayerVO>& other, int32_t layer);

    std::string name; // of the friend, or empty
    int32_t layerFriend = 0, roleId = 0, layer = 0;
};

/// One floor in the column: lights above the player, a fire and a flag where the player stands, and a mark for a boss.
class TowerCellLayer : public Box {
public:
    void setData(const TowerCellLayerVO& vo);

private:
    Ref<Widget> boss, headFriendCont, lightObj, flagObj, fxFire;
    Ref<Label> txtFriendName, txtLayer;
    Ref<CommonCell> cellComm;
};

/// Some floors of the tower, one above the other.
class TowerLayerView : public Column {
public:
    void setData(const std::vector<Ptr<TowerCellLayerVO>>& floors);

private:
    std::vector<Ref<TowerCellLayer>> layerCells; // from the top
};

/// How far up the player is, as points on a bar: those of the present five floors, and one at an end for all others.
class TowerProgress : public Box {
public:
    /// What the points say when a player stands on some floor.
    struct Point {
        bool operator==(const Point&) const = default;
        int32_t value = 0;
        std::string text;
    };
    static std::vector<Point> Points(int32_t layer, int32_t count);

    int32_t CurLayer() const { return curLayer; }
    void CurLayer(int32_t layer);

private:
    void UpdateUI();
    void SetEffect(size_t point);

    std::vector<Ref<Widget>> points, pointImg, effectObj; // the places; their marks once they are passed; two lights
    std::vector<Ref<Label>> pointTxt;
    Ref<Bar> slider;
    int32_t curLayer = 1;
};
