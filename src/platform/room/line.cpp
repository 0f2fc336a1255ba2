#include "platform/room/line.h"

namespace room {

namespace {

/// What the two ends of a connection share.
struct Wires {
    std::deque<std::string> under[2]; // messages under way, by the index of the receiving end
    bool isOpen = true;
};

/// One end of a connection between two objects of this process.
class ShortEnd : public Line {
public:
    ShortEnd(std::shared_ptr<Wires> wires, int end)
        : wires_(std::move(wires))
        , end_(end)
    {
    }
    ~ShortEnd() override { ShortEnd::Close(); }

    void Send(std::string message) override
    {
        if (wires_->isOpen)
            wires_->under[1 - end_].push_back(std::move(message));
    }
    void SendLatest(int32_t, std::string message) override { Send(std::move(message)); }
    std::optional<std::string> Receive() override
    {
        auto& arrived = wires_->under[end_];
        if (arrived.empty())
            return std::nullopt;
        std::optional<std::string> message = std::move(arrived.front());
        arrived.pop_front();
        return message;
    }
    bool IsOpen() const override { return wires_->isOpen; }
    void Close() override { wires_->isOpen = false; }

private:
    std::shared_ptr<Wires> wires_;
    int end_;
};

}

std::pair<std::unique_ptr<Line>, std::unique_ptr<Line>> ShortLine()
{
    const auto wires = std::make_shared<Wires>();
    return { std::make_unique<ShortEnd>(wires, 0), std::make_unique<ShortEnd>(wires, 1) };
}

}
