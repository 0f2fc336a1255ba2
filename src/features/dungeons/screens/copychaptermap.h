#pragma once

#include "features/dungeons/screens/bezierpath.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

struct Base_copy;
struct User_copy;

/// A stage on the map. In the list of chapters, a chapter is represented by its first stage.
struct CopySelectChapterVO {
    CopySelectChapterVO() = default;
    explicit CopySelectChapterVO(Ptr<Base_copy> row);
    explicit CopySelectChapterVO(Ptr<User_copy> record);

    Ptr<Base_copy> dataBase;
    bool isSelectChapter = false, isSelectPass = false;
    Ptr<User_copy> dataUser; // null if the player hasn't reached the stage
};

/// The symbol of a stage on the map, with its number and its stars.
class CopyPassPointCell : public Cell {
public:
    /// Shows the symbol of a stage with its stars. Stages that the player hasn't reached are grey.
    void SetData(Ptr<CopySelectChapterVO> stage);
    void UpdateSelect();

    Signal<Ptr<CopySelectChapterVO>> picked;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;

    Ref<Label> txtPass;
    Ref<Widget> selectEff, starBG;
    Ref<Image> flageNormal, flageBoss;
    std::vector<Ref<Image>> stars;
    Ptr<CopySelectChapterVO> data;
};

/// The map of a chapter, with its stages along a road. The road is bright up to the furthest stage of the player.
class CopyChapterMap : public Box {
public:
    /// Shows the stages of a chapter on its map. `copyType` is the difficulty.
    void SetData(int32_t copyType, int32_t chapter);
    void UpdateSelect(const CopySelectChapterVO& stage);
    /// Returns the name of a chapter's picture. Elite chapters have pictures of their own. If a chapter has none, it is that of the first
    /// chapter.
    static std::string Picture(int32_t copyType, int32_t chapter);

    Signal<Ptr<CopySelectChapterVO>> picked;
    std::vector<std::string>
        road; // positions of the stages relative to the size of the map, such as "0.1 0.7"; used if a chapter has no template "Map_N_1"
    std::vector<Ptr<CopySelectChapterVO>> listVO;

private:
    void Paint(theme::Painter& painter) override;
    void Placed() override;
    void MakeRoads();
    void OnPicked(Ptr<CopySelectChapterVO> stage) { picked(stage); }

    std::vector<Ref<CopyPassPointCell>> cells_;
    M::Paths::BezierPath lineOpen_, lineClose_;
    std::vector<std::string> places_; // positions of the stages in the current chapter, as texts
    std::string picture_;
};
