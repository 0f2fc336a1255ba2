#include "core/above/notices.h"
#include "core/above/session.h"
#include "core/gameconfig.h"
#include "core/log.h"
#include "net/masked.h"
#include "net/replyloader.h"
#include "net/socketcontroller.h"
#include "net/timerglobal.h"
#include "platform/guard.h"
#include "platform/values/convert.h"

#include <fmt/format.h>

// What is done with every reply before the callback of its request runs.

namespace {

/// Takes over the server's time and time zone.
void TakeClocks(const json::object& reply)
{
    const auto take = [&](std::string_view key, auto&& use) {
        if (const json::value* value = reply.if_contains(key))
            Guard(nullptr, fmt::format("reply key {}", key), [&] { use(*value); });
    };
    take("timezone", [](const json::value& value) { GameConfig::TIMEZONE = values::ParsedInt(value); });
    take("serverTime", [](const json::value& value) { above::session->Time(TimerGlobal::Read(value)); });
    take("dayZero", [](const json::value& value) { above::session->DayStart(values::ParsedInt(value)); });
}

void Log(const json::object& reply)
{
    if (spdlog::should_log(spdlog::level::debug) && !reply.contains("baseInit"))
        spdlog::debug("API RETURN: {}", Masked(reply));
}

/// Shows the error that a reply contains and returns it, or returns nothing.
std::optional<std::string> ErrorOf(const json::object& reply)
{
    const auto text = [&](std::string_view key) { return values::TextForm(reply.at(key)); };
    const auto show = [](auto&& tip) {
        if (!SocketController::isServerMode)
            tip();
    };
    if (reply.contains("err")) {
        show([&] { above::notices->ShowInFront({ .content = text("err") }); });
        return text("err");
    }
    if (reply.contains("err1")) {
        show([&] { above::notices->Say(text("err1")); });
        return text("err1");
    }
    if (reply.contains("tipC"))
        show([&] { above::notices->Say(text("tipC")); });
    if (!reply.contains("syserr"))
        return std::nullopt;
    SocketController::isUpdateBlock = false;
    if (SocketController::loginFailed)
        SocketController::loginFailed();
    show([&] { above::notices->ShowInFront({ .content = text("syserr"), .onCancel = SocketController::logOut }); });
    return text("syserr");
}

}

SocketController::Result SocketController::before(json::object& reply)
{
    TakeClocks(reply);
    Log(reply);
    LoadAlways(reply);
    if (const auto error = ErrorOf(reply))
        return { /*success=*/false, *error };
    if (isUpdateBlock && !reply.contains("newuser")) { // holds back the login reply until the assets are loaded
        isUpdateBlock = false;
        updateData = reply;
        return {};
    }
    if (changesReply)
        changesReply(reply);
    LoadReplyKeys(reply);
    return {};
}
