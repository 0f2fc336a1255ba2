#include "core/device/desktopnotices.h"

#include "core/log.h"

#include <dbus/dbus.h>

#include <algorithm>
#include <memory>

namespace {

struct Closes {
    void operator()(DBusConnection* bus) const
    {
        dbus_connection_close(bus);
        dbus_connection_unref(bus);
    }
    void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};

/// Adds an empty list or map to the arguments.
void AddEmpty(DBusMessageIter& arguments, const char* element)
{
    DBusMessageIter list;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, element, &list);
    dbus_message_iter_close_container(&arguments, &list);
}

/// Shows a notification. It calls `Notify` of org.freedesktop.Notifications, a D-Bus service that all common desktops have.
void ShowOnDesktop(const std::string& title, const std::string& text)
{
    constexpr int patience = 2000; // time to wait for a reply, in milliseconds
    DBusError error;
    dbus_error_init(&error);
    const std::unique_ptr<DBusConnection, Closes> bus(dbus_bus_get_private(DBUS_BUS_SESSION, &error));
    if (bus) {
        dbus_connection_set_exit_on_disconnect(bus.get(), false);
        const std::unique_ptr<DBusMessage, Closes> call(dbus_message_new_method_call(
            "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications", "Notify"));
        const char *application = title.c_str(), *icon = "", *body = text.c_str();
        const dbus_uint32_t replaces = 0;
        const dbus_int32_t asUsual = -1; // the desktop decides how long the notification stays
        DBusMessageIter arguments;
        dbus_message_iter_init_append(call.get(), &arguments);
        dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &application);
        dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replaces);
        for (const char** part : { &icon, &application, &body })
            dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, part);
        AddEmpty(arguments, "s"); // no buttons
        AddEmpty(arguments, "{sv}"); // no hints
        dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &asUsual);
        if (DBusMessage* reply = dbus_connection_send_with_reply_and_block(bus.get(), call.get(), patience, &error))
            dbus_message_unref(reply);
    }
    if (dbus_error_is_set(&error))
        spdlog::warn("the desktop shows no notice: {}", error.message);
    dbus_error_free(&error);
}

}

DesktopNotices::DesktopNotices(Show show)
    : show_(show ? std::move(show) : ShowOnDesktop)
{
}

void DesktopNotices::Add(int64_t id, std::chrono::milliseconds delay, std::string title, std::string text, std::chrono::milliseconds every)
{
    const std::lock_guard lock(mutex_);
    notices_[id] = { std::chrono::system_clock::now() + delay, std::move(title), std::move(text), every };
    if (!thread_.joinable())
        thread_ = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    changed_.notify_all();
}

void DesktopNotices::CancelAll()
{
    const std::lock_guard lock(mutex_);
    notices_.clear();
}

/// The main function of the thread, which shows each notification when it is due.
void DesktopNotices::Run(const std::stop_token& stop)
{
    std::unique_lock lock(mutex_);
    while (!stop.stop_requested()) {
        const auto next = std::ranges::min_element(notices_, {}, [](const auto& entry) { return entry.second.due; });
        if (next == notices_.end()) {
            changed_.wait(lock, stop, [this] { return !notices_.empty(); });
            continue;
        }
        const auto due = next->second.due;
        if (due > std::chrono::system_clock::now()) {
            changed_.wait_until(lock, stop, due,
                [this, due] { return std::ranges::any_of(notices_, [due](const auto& entry) { return entry.second.due < due; }); });
            continue;
        }
        const Notice notice = next->second;
        if (notice.every.count() > 0)
            next->second.due = std::chrono::system_clock::now() + notice.every;
        else
            notices_.erase(next);
        lock.unlock();
        show_(notice.title, notice.text);
        lock.lock();
    }
}
