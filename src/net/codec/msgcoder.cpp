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

/// Returns the beginning of all texts that were encoded with this key.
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

bool HasKey(std::string_view body)
{
    constexpr size_t ofMark = 42; // length of the beginning that depends only on the key, and not on the text after it
    return !isSecret || body.starts_with(R"({"A":")" + digest::Base64(Mark({})).substr(0, ofMark));
}

}

namespace {

/// Parses JSON with a limited number of members. An attacker may send members whose keys have the same hash. Then each one takes longer to
/// add than the one before, and tens of thousands take many seconds. Honest requests have far fewer.
json::object ParseFew(std::string_view text, const json::parse_options& options = {})
{
    constexpr ptrdiff_t mostMembers = 3000; // parsing so many takes 7 ms at most, whatever their keys are
    if (std::ranges::count(text, ':') > mostMembers)
        throw std::runtime_error("a request has too many parts");
    return json::parse(text, {}, options).as_object();
}

}

json::object WireRequest::Write() const
{
    return { { "A", MsgCoder::encrypt(name) }, { "P", MsgCoder::encrypt(json::serialize(parameters)) } };
}

json::object WireRequest::WritePlain() const { return { { "A", name }, { "P", json::serialize(parameters) } }; }

WireRequest WireRequest::Read(std::string_view text)
{
    const json::object body = ParseFew(text);
    const std::string name = json::value_to<std::string>(body.at("A"));
    const std::string parameters = json::value_to<std::string>(body.at("P"));
    json::parse_options options;
    options.allow_invalid_utf8 = true; // accepted here, so that the sender gets an error as reply
    if (parameters.starts_with('{')) // plain JSON, because Base64 never contains "{"
        return { name, ParseFew(parameters, options) };
    return { MsgCoder::decrypt(name), ParseFew(MsgCoder::decrypt(parameters), options) };
}

json::object WireMessage(std::string_view signature, json::object content)
{
    return { { "0", MsgCmd::CMD_SEND }, { "SIG", signature }, { "1", std::move(content) } };
}
