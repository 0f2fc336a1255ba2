#include "battle/net/masterconnection.h"

#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"
#include "platform/guid.h"
#include "platform/underway.h"
#include "platform/values/convert.h"
#include "platform/world.h"

void MasterConnection::Connect(const std::string& ip, int32_t port)
{
    awaitedLink_ = world_.Get<Underway>().Mark();
    channel_.Connect(ip, static_cast<uint16_t>(port));
}

void MasterConnection::Disconnect()
{
    const bool wasConnected = IsConnected();
    channel_.Disconnect();
    channel_.ForgetAll();
    awaitedLink_ = nullptr;
    RefuseAll();
    if (wasConnected)
        disconnected();
}

void MasterConnection::RequestSpawn(const std::map<std::string, std::string>& options, const std::string& region, Spawned callback)
{
    if (!IsConnected())
        return callback(nullptr, "there is no connection to the master server");
    const std::string signature = NewGuid();
    json::object wanted { { "sig", signature }, { "region", region } };
    json::object& words = wanted["options"].emplace_object();
    for (const auto& [key, value] : options)
        words[key] = value;
    asked_[signature] = { std::move(callback), world_.Get<Underway>().Mark() };
    channel_.Send(WriteFrame(WireRequest { "Master.spawn", std::move(wanted) }.WritePlain()), signature);
}

void MasterConnection::Update()
{
    channel_.update([this](json::object message) { Guard(nullptr, "message from the master server", [&] { Take(message); }); });
}

void MasterConnection::Take(const json::object& message)
{
    const json::value* kind = message.if_contains("0");
    awaitedLink_ = nullptr;
    switch (kind ? values::Int(*kind) : MsgCmd::CMD_SEND) {
    case MsgCmd::CMD_SEND: return TakeAnswer(values::TextForm(message.at("SIG")), message.at("1").as_object());
    case MsgCmd::CMD_NET_CONNECT: return connected();
    case MsgCmd::CMD_NET_DISCONNECT: RefuseAll(); return disconnected();
    }
}

void MasterConnection::TakeAnswer(const std::string& signature, const json::object& answer)
{
    const auto asked = asked_.extract(signature);
    if (asked.empty())
        return;
    if (const json::value* error = answer.if_contains("err"))
        asked.mapped().callback(nullptr, values::TextForm(*error));
    else
        asked.mapped().callback(New<SpawnRequest>(values::Int(answer.at("spawnId"))), "");
}

void MasterConnection::RefuseAll()
{
    for (const auto& [signature, asked] : std::exchange(asked_, {}))
        asked.callback(nullptr, "the connection to the master server was lost");
}
