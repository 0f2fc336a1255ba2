#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <deque>

struct User_wheel_log;

/// A prize that the player won at the lucky wheel, and when.
class LuckyGameDataRecord : public UIDataController<User_wheel_log> {
public:
    virtual std::string FormatString() const;

protected:
    void UpdateUI() override { txt_info->text = FormatString(); }

    Ref<Label> txt_info;
};

/// A valuable prize that somebody won, with the winner's name.
class LuckyGameDataRecordAll : public LuckyGameDataRecord {
public:
    std::string FormatString() const override;
};

struct LuckyGameRunningMessageVo {
    std::string content;
};

/// The messages of a ticker, and how they move.
struct LuckyGameRunningMessagePlayVo {
    float speed = 200; // points per second
    float interval = 5; // seconds between two messages
    std::deque<LuckyGameRunningMessageVo> dataList {}; // messages that haven't been shown yet
};

class LuckyGameRunningMessageCell : public Box {
public:
    void SetData(const std::string& data) { txt_info->text = data; }

private:
    Ref<Label> txt_info;
};

/// A ticker: messages move in from the right, one after the other. The last one stays visible.
class LuckyGameRunningMessageController : public Box {
public:
    const Ptr<LuckyGameRunningMessagePlayVo>& Data() const { return data_; }
    void SetData(Ptr<LuckyGameRunningMessagePlayVo> vo) { data_ = std::move(vo); }
    /// Adds messages to the ticker. If none was waiting, the first of them moves in after a pause.
    void InsertData(const std::vector<LuckyGameRunningMessageVo>& listVo);
    void Play() { isPlaying_ = true; }
    void Pause() { isPlaying_ = false; }

private:
    void OnFrame() override;
    void Reset();
    void Moving();
    void OnMoved();
    bool IsCanMoving() const { return data_ && !data_->dataList.empty(); }
    /// Returns the index of the label that is out of sight.
    size_t Hidden() const { return (cellPosition + 1) % cells.size(); }

    Ref<Widget> fx_Note; // an effect that is shown in the pause after a message has moved in
    std::vector<Ref<LuckyGameRunningMessageCell>> cells; // two labels, which take turns
    Ptr<LuckyGameRunningMessagePlayVo> data_;
    size_t cellPosition = 0; // index of the label in sight
    float waitTime = 0;
    bool isPlaying_ = true, isMoving = false, firstReset = false;

    static constexpr float WIDTH = 520;
    static constexpr float Waiting = 550; // horizontal position, out of sight, of the label with the next message
};
