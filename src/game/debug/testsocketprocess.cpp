#include "game/debug/testsocketprocess.h"

#include "core/gamevo.h"
#include "core/log.h"
#include "game/debug/debugtools.h"
#include "net/masked.h"
#include "net/socketserver.h"
#include "platform/ui/widgets.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "core/uservo.h"

#include <fmt/format.h>

DESCRIBE(TestNewSocketProcess, txtOutput, Load, Open, Hello, Servers, EnterZone, Register, Login, Leave, Remove)

void TestNewSocketProcess::OnStart()
{
    SocketServer::AddHandle("local_notconnect", *this, &TestNewSocketProcess::OnLost);
    SocketServer::AddHandle("local_timeout", *this, &TestNewSocketProcess::OnTimeOut);
    openid = UserVO::openid;
}

void TestNewSocketProcess::Load()
{
    SocketServer::Init();
    Tell("SocketServer.Init", {});
}

void TestNewSocketProcess::Open()
{
    const std::string host = uid.empty() ? GameVO::WorldIP() : ip;
    const int32_t door = uid.empty() ? GameVO::WorldPort() : port;
    Tell("SocketServer.Connect", json::string(fmt::format("{}:{}", host, door)));
    SocketServer::Connect(host, door, [self = Keep(this)](const json::object&) { self->Tell("connected", {}); });
}

void TestNewSocketProcess::Servers()
{
    Call("World.servers",
        { { "uid", "0" }, { "openid", openid }, { "channelid", UserVO::channelid }, { "sessionkey", UserVO::sessionkey } },
        &TestNewSocketProcess::onServers);
}

void TestNewSocketProcess::onServers(const json::object& reply)
{
    dsessionkey = values::TextForm(reply.at("dsessionkey"));
    const json::object& first = reply.at("servers").as_array().at(0).as_object();
    zoneID = values::TextForm(first.at("id"));
    ip = values::TextForm(first.at("ip"));
    port = values::ParsedInt(first.at("port"));
}

/// Returns the parameters with which the player logs in.
json::object TestNewSocketProcess::Identity() const
{
    return { { "uid", uid.empty() ? "0" : uid }, { "openid", openid }, { "sessionkey", UserVO::sessionkey }, { "dsessionkey", dsessionkey },
        { "zoneid", zoneID } };
}

void TestNewSocketProcess::EnterZone() { Call("World.enterZone", Identity(), &TestNewSocketProcess::onEnterZone); }
void TestNewSocketProcess::onEnterZone(const json::object& reply) { uid = values::TextForm(reply.at("uid")); }

void TestNewSocketProcess::Register()
{
    json::object wanted = Identity();
    wanted["name"] = "Vessikar";
    Call("Main.register", std::move(wanted));
}

void TestNewSocketProcess::Login() { Call("Main.login", Identity()); }

void TestNewSocketProcess::Leave()
{
    SocketServer::Disconnect();
    Tell("SocketServer.Disconnect", {});
}

void TestNewSocketProcess::Remove()
{
    SocketServer::UnInit();
    Tell("SocketServer.UnInit", {});
}

/// Sends a request, and shows the reply on the panel.
void TestNewSocketProcess::Call(const std::string& name, json::object parameters, Answered then)
{
    SocketServer::Call(
        name, std::move(parameters),
        [self = Keep(this), name, then](const json::object& reply) {
            self->Tell(name, reply);
            if (then)
                (self.Get()->*then)(reply);
        },
        [self = Keep(this), name](const json::object&, const std::string& error) { self->Tell(name, json::string(error)); });
}

/// Adds a line to the log and to the panel.
void TestNewSocketProcess::Tell(std::string_view what, const json::value& value)
{
    const std::string line = value.is_null() ? std::string(what) : fmt::format("{}: {}", what, Masked(value));
    spdlog::info("{}", line);
    if (!txtOutput)
        return; // the panel was closed before the reply arrived
    DebugTools::OutputString::Log(values::Utf16Prefix(line, 90));
    txtOutput->text = Escaped(DebugTools::OutputString::strvalue());
}
