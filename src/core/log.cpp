#include "core/log.h"

#include "platform/values/utf8.h"

#include <spdlog/pattern_formatter.h>

namespace {

/// Removes control characters from messages, because these can contain texts from servers and other players, and a terminal that shows the
/// log would obey them.
class Harmless : public spdlog::formatter {
public:
    void format(const spdlog::details::log_msg& message, spdlog::memory_buf_t& to) override
    {
        const std::string text = values::Harmless({ message.payload.data(), message.payload.size() });
        spdlog::details::log_msg shown = message;
        shown.payload = text;
        usual_.format(shown, to);
    }
    std::unique_ptr<formatter> clone() const override { return std::make_unique<Harmless>(); }

private:
    spdlog::pattern_formatter usual_;
};

const bool isSet = [] {
    spdlog::set_formatter(std::make_unique<Harmless>());
    return true;
}();

}
