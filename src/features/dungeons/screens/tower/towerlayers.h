#pragma once

#include "platform/data.h"
#include "platform/ui/widgets.h"

class CommonCell;

/// A floor of the tower, with a friend who has reached it if there is one.
struct TowerCellLayerVO {
    TowerCellLayerVO() = default;
    /// Reads a friend and his floor from a reply.
    explicit TowerCellLayerVO(const json::object& row);
    /// Creates another floor with the same friend. `other` may be null.
    TowerCellLayerVO(const Ptr<TowerCellLayerVO>& other, int32_t layer);

    std::string name; // the friend's name, or empty
    int32_t layerFriend = 0, roleId = 0, layer = 0;
};

/// A floor in the picture of the tower. Floors that the player hasn't reached have lights; the player's floor has a fire and a flag. Floors
/// with a boss are marked.
class TowerCellLayer : public Box {
public:
    /// Shows a floor, with the portrait of a friend if one has reached it.
    void setData(const TowerCellLayerVO& vo);

private:
    Ref<Widget> boss, headFriendCont, lightObj, flagObj, fxFire;
    Ref<Label> txtFriendName, txtLayer;
    Ref<CommonCell> cellComm;
};

/// A part of the tower with several floors, one above the other.
class TowerLayerView : public Column {
public:
    void setData(const std::vector<Ptr<TowerCellLayerVO>>& floors);

private:
    std::vector<Ref<TowerCellLayer>> layerCells; // the floors, the highest first
};

/// A bar that shows how far the player has come. It has a point for each floor around the player's own. The first and the last point also
/// stand for all floors below and above.
class TowerProgress : public Box {
public:
    /// A point of the bar: the floor, and its text, such as "1-5" for several floors.
    struct Point {
        bool operator==(const Point&) const = default;
        int32_t value = 0;
        std::string text;
    };
    /// Returns the `count` points of the bar for a player on the floor `layer`.
    static std::vector<Point> Points(int32_t layer, int32_t count);

    int32_t CurLayer() const { return curLayer; }
    void CurLayer(int32_t layer);

private:
    void UpdateUI();
    void SetEffect(size_t point);

    // points: their places; pointImg: marks of passed points; effectObj: two light effects at the current point
    std::vector<Ref<Widget>> points, pointImg, effectObj;
    std::vector<Ref<Label>> pointTxt;
    Ref<Bar> slider;
    int32_t curLayer = 1;
};
