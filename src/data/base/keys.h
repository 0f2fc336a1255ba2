#pragma once

// For the .cpp files of records.
//
//     RECORD(User_mail)
//     {
//         KEYS(ParsedInt, id, uid);          // keys named like their members, read when the row has them
//         KEY("fisrtTime", Int, firstTime);  // one with another name
//         REQUIRED(Text, title);             // missing ones throw
//         THEN(self.shown = false);          // after the key before, when the row had it
//     }
//
// The conversions are those of platform/values/convert.h and the few below; any function from a JSON value will do. This
// is the class's only list of members: JSON, copies and logs use it as well.

#include "platform/describe.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "data/base/record.h"

namespace records {

using namespace values;

/// Splits a text such as "1,2,3" and drops empty entries. Other JSON values are converted to text first.
std::vector<std::string> List(const json::value& from);
/// Splits a text such as "1,2,3" and keeps empty entries. Throws if the value isn't a text.
std::vector<std::string> FullList(const json::value& from);

class Description {
public:
    Description(std::string_view name, const std::type_info& type, std::shared_ptr<void> (*make)());

    template <auto Convert, class T, class... Members>
    void Add(T* record, bool required, std::string_view names, Members&... members)
    {
        (AddKey(detail::NextName(names), reinterpret_cast<char*>(&members) - reinterpret_cast<char*>(record), ValueTypeOf<Members>(),
             Read<Convert, Members>, required),
            ...);
    }
    void Rename(std::string_view key) { made_.keys.back().name = key; }
    void Then(void (*then)(void* record)) { made_.keys.back().then = then; }
    bool Register();

private:
    template <auto Convert, class Member>
    static void Read(void* member, const json::value& from)
    {
        Member& to = *static_cast<Member*>(member);
        if constexpr (requires { Convert(to, from); }) // this kind of conversion may leave the member unchanged
            Convert(to, from);
        else
            to = Convert(from);
    }
    void AddKey(
        std::string_view name, ptrdiff_t offset, const ValueType& type, void (*read)(void* member, const json::value& from), bool required);

    RecordClass made_;
    Class described_;
};

template <class T, class Described>
bool Register(std::string_view name)
{
    Description description(name, typeid(T), []() -> std::shared_ptr<void> { return std::make_shared<T>(); });
    Described().Describe(description);
    return description.Register();
}

}

#define RECORD(Type)                                                                                                                       \
    namespace records {                                                                                                                    \
    struct Type##Keys final : Type {                                                                                                       \
        using Self = Type;                                                                                                                 \
        Type* Base() { return this; }                                                                                                      \
        void Describe(Description& description);                                                                                           \
    };                                                                                                                                     \
    static const bool Type##Known = Register<Type, Type##Keys>(#Type);                                                                     \
    }                                                                                                                                      \
    void records::Type##Keys::Describe([[maybe_unused]] Description& description)

#define KEYS(conversion, ...) description.Add<conversion>(Base(), false, #__VA_ARGS__, __VA_ARGS__)
#define REQUIRED(conversion, ...) description.Add<conversion>(Base(), true, #__VA_ARGS__, __VA_ARGS__)
#define KEY(name, conversion, member) (KEYS(conversion, member), description.Rename(name))
#define REQUIRED_KEY(name, conversion, member) (REQUIRED(conversion, member), description.Rename(name))
#define THEN(...)                                                                                                                          \
    description.Then([](void* record) {                                                                                                    \
        [[maybe_unused]] Self& self = *static_cast<Self*>(record);                                                                         \
        __VA_ARGS__;                                                                                                                       \
    })
