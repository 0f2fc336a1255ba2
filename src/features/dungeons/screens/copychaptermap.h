#pragma once

#include "features/dungeons/screens/bezierpath.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

struct Base_copy;
struct User_copy;

/// A stage on the map, or a chapter, for which its first stage stands.
struct CopySelectChapterVO {
    CopySelectChapterVO() = default;
    explicit CopySelectChapterVO(Ptr<Base_copy> row);
    explicit CopySelectChapterVO(Ptr<User_copy> record);

    Ptr<Base_copy> dataBase;
    bool isSelectChapter = false, isSelectPass = false;
    Ptr<User_copy> dataUser; // null: not reached yet
};

/// The mark of a stage: its number and its stars.
class CopyPassPointCell : public Cell {
public:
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

/// A chapter's stages along a road. The player has come as far as it is lit.
class CopyChapterMap : public Box {
public:
    void SetData(int32_t copyType, int32_t chapter);
    void UpdateSelect(const CopySelectChapterVO& stage);
    /// Returns the name of a chapter's picture. Elite stages have their own, and chapters without one take that of the first.
    static std::string Picture(int32_t copyType, int32_t chapter);

    Signal<Ptr<CopySelectChapterVO>> picked;
    std::vector<std::string> road; // places of the stages, as shares of the map: "0.1 0.7"; for chapters without a template "Map_N_1"
    std::vector<Ptr<CopySelectChapterVO>> listVO;

private:
    void Paint(theme::Painter& painter) override;
    void Placed() override;
    void MakeRoads();
    void OnPicked(Ptr<CopySelectChapterVO> stage) { picked(stage); }

    std::vector<Ref<CopyPassPointCell>> cells_;
    M::Paths::BezierPath lineOpen_, lineClose_;
    std::vector<std::string> places_; // of the chapter that is shown
    std::string picture_;
};
