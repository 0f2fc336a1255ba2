#include "net/codec/msgcoder.h"

#include "net/codec/frames.h"
#include "platform/describe.h"
#include "platform/digest/digest.h"
#include "platform/ui/templates.h"

struct LinkKeys {
    std::string token, publicKey;
};
DESCRIBE(LinkKeys, token, publicKey)

namespace MsgCoder {

namespace {

std::string Mark(std::string_view key) { return digest::Md5(std::string(key.empty() ? token : key) + publicKey); }

}

void ReadKeys()
{
    if (token.empty() && templates.Has("LinkKeys")) {
        const Ptr<LinkKeys> keys = templates.Data<LinkKeys>("LinkKeys");
        token = keys->token;
        publicKey = keys->publicKey;
    }
    if (token.empty() || publicKey.empty())
        throw std::runtime_error("the template LinkKeys must give the token and publicKey of the game's servers");
}

std::string encrypt(std::string_view text, std::string_view key)
{
    return isSecret ? digest::Base64(Mark(key) + digest::Base64(text)) : std::string(text);
}

std::string decrypt(std::string_view text, std::string_view key)
{
    if (!isSecret)
        return std::string(text);
    const std::string marked = digest::FromBase64(text), mark = Mark(key);
    if (!marked.starts_with(mark))
        throw std::runtime_error("this request was wrapped with another key");
    return digest::FromBase64(std::string_view(marked).substr(mark.size()));
}

}

json::object WireRequest::Write() const
{
    return { { "A", MsgCoder::encrypt(name) }, { "P", MsgCoder::encrypt(json::serialize(parameters)) } };
}

json::object WireRequest::WritePlain() const { return { { "A", name }, { "P", json::serialize(parameters) } }; }

WireRequest WireRequest::Read(const json::object& body)
{
    const std::string name = json::value_to<std::string>(body.at("A"));
    const std::string parameters = json::value_to<std::string>(body.at("P"));
    json::parse_options options;
    options.allow_invalid_utf8 = true; // whoever sent it must hear that it can't be answered
    if (parameters.starts_with('{')) // no Base64 begins so
        return { name, json::parse(parameters, {}, options).as_object() };
    return { MsgCoder::decrypt(name), json::parse(MsgCoder::decrypt(parameters), {}, options).as_object() };
}

json::object WireMessage(std::string_view signature, json::object content)
{
    return { { "0", MsgCmd::CMD_SEND }, { "SIG", signature }, { "1", std::move(content) } };
}
