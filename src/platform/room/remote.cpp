#include "platform/room/remote.h"

#include "platform/room/bytes.h"
#include "platform/words.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cstdlib>
#include <map>
#include <typeindex>

namespace room {

namespace {

struct Entry {
    RemoteCall call;
    std::map<std::type_index, detail::Handler> handlers; // by the class that the REMOTE line names
    std::unordered_map<std::type_index, const detail::Handler*> found; // a cache of the handlers, by the class of the component
};

struct Registry {
    std::unordered_map<uint32_t, Entry> calls;
    std::map<std::pair<std::type_index, RemoteCall::HandlerKey>, const RemoteCall*> byHandler;
};

constinit uint32_t checksum = 1;

Registry& Calls()
{
    static Registry registry; // made on first use: registrations run before main in no fixed order
    return registry;
}

/// Returns a call's name and the types of its parameters, such as "RumqRPC_SetState(Byte, Any)".
std::string TextOf(std::string_view name, std::span<const Kind> parameters)
{
    std::vector<std::string_view> kinds;
    for (const Kind kind : parameters)
        kinds.push_back(enumWords<Kind>[static_cast<size_t>(kind)]);
    return fmt::format("{}({})", name, fmt::join(kinds, ", "));
}

uint32_t NumberOf(std::string_view text)
{
    const uint64_t hash = ::detail::Hash(text);
    return static_cast<uint32_t>(hash ^ (hash >> 32));
}

/// Returns the handler of the component's own class, or of its nearest base class that has one, or null.
const detail::Handler* FindHandler(Entry& entry, const Component& component)
{
    const auto [place, isNew] = entry.found.try_emplace(typeid(component), nullptr);
    for (const Class* type = isNew ? &Class::Of(component) : nullptr; type && !place->second; type = type->Base()) {
        const auto handler = entry.handlers.find(*type->type);
        if (handler != entry.handlers.end())
            place->second = &handler->second;
    }
    return place->second;
}

}

const RemoteCall* RemoteCall::Find(uint32_t number)
{
    const auto found = Calls().calls.find(number);
    return found == Calls().calls.end() ? nullptr : &found->second.call;
}

uint32_t RemoteCall::Checksum() { return checksum; }

/// Adds the hash of a text to the checksum by which a server recognizes clients with other remote calls. It is a sum, so the order doesn't
/// matter.
bool detail::AddToChecksum(std::string_view text) { return checksum += NumberOf(text), true; }

const RemoteCall& RemoteCall::Of(std::string_view name, std::span<const Kind> parameters)
{
    const std::string text = TextOf(name, parameters);
    const RemoteCall* found = Find(NumberOf(text));
    return found ? *found : throw std::invalid_argument(fmt::format("no REMOTE line has the call {}", text));
}

/// Returns the call that is registered for this handler. Throws if there is none.
const RemoteCall& RemoteCall::Of(const std::type_info& declaredIn, const HandlerKey& handler)
{
    const auto& known = Calls().byHandler;
    if (const auto found = known.find({ declaredIn, handler }); found != known.end())
        return *found->second;
    // A class may override a handler whose REMOTE line names its base class.
    for (const Class* type = Class::Find(declaredIn); type; type = type->Base()) {
        if (const auto found = known.find({ *type->type, handler }); found != known.end())
            return *found->second;
    }
    throw std::logic_error(fmt::format("a handler of {} has no REMOTE line", TypeName(declaredIn)));
}

Any RemoteCall::Run(GameObject& object, std::span<const Value> arguments) const
{
    Any result;
    Entry& entry = Calls().calls.at(number);
    for (const Ref<Component>& component : object.FindAll<Component>(Look::Everywhere)) {
        if (!component)
            continue; // an earlier handler has destroyed this component
        if (component->object.Get() != &object)
            break; // the remaining components belong to child objects
        if (const detail::Handler* handler = FindHandler(entry, *component))
            Guard(component.Get(), text, [&] { result = handler->run(*component, handler->function, arguments); });
    }
    return result;
}

bool detail::Register(
    std::string_view name, std::vector<Kind> parameters, Sender sender, const std::type_info& declaredIn, const Handler& handler)
{
    const std::string text = TextOf(name, parameters);
    const uint32_t number = NumberOf(text);
    const auto [place, isNew] = Calls().calls.try_emplace(number, Entry { { number, text, std::move(parameters), sender }, {} });
    Entry& entry = place->second;
    if (isNew)
        AddToChecksum(fmt::format("{} {}", text, static_cast<int>(sender)));
    if (entry.call.text != text || entry.call.sender != sender) {
        fmt::print(stderr, "the calls {} and {} have the same number, or different senders\n", entry.call.text, text);
        std::exit(1);
    }
    entry.handlers.emplace(handler.type, handler);
    Calls().byHandler[{ declaredIn, std::bit_cast<RemoteCall::HandlerKey>(handler.function) }] = &entry.call;
    return true;
}

}
