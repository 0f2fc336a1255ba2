#pragma once

#include "platform/ui/widgets.h"

class CommonCell;

struct PhotoViewVo {
    float speed = 200; // of a slide, in points per second
    float interval = 3; // seconds for which each thing stays
    std::vector<std::string> dataList; // award texts
    int32_t startPosition = 0;
};

/// Shows things one after the other in one place: each slides out to the left while the next comes from the right.
/// `<PhotoViewController id="offers" w="120" h="120"><CommonCell id="cells" .../><CommonCell id="cells" .../></PhotoViewController>`
class PhotoViewController : public Box {
public:
    void SetData(Ptr<PhotoViewVo> vo) { Data = std::move(vo); }
    /// Shows the thing at the data's start position.
    void Reset();
    void Play() { status = 1; }
    /// Stops after the current slide.
    void Stop() { status = -1; }
    /// Returns the index of the visible thing.
    int32_t Position() const { return position; }

    float WIDTH = 120;

private:
    void OnFrame() override;
    void Slide();
    void Arrive();
    void Load(int32_t cell, int32_t item);
    int32_t Next(int32_t item) const;

    Ptr<PhotoViewVo> Data;
    std::vector<Ref<CommonCell>> cells; // the visible one and the next one
    /// Which of the two cells is visible, the index of its thing, and whether the show is running (1) or stopped (-1).
    int32_t cellPosition = 0, position = -1, status = -1;
    float waitTime = 0;
    bool isMoving = false;
};
