#pragma once

// How to describe a record class in its .cpp file:
//
//     RECORD(User_mail)
//     {
//         KEYS(ParsedInt, id, uid);          // keys with the names of their members, read if the row has them
//         KEY("fisrtTime", Int, firstTime);  // a key with another name than its member
//         REQUIRED(Text, title);             // throws if the key is missing
//         THEN(self.shown = false);          // runs after the key above was read
//     }
//
// The conversions, such as ParsedInt, are those of platform/values/convert.h and the two below; any function that takes a JSON value can be
// used. The description is also used when records are written as JSON, copied or logged.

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

/// Collects the keys of a record class while its RECORD block runs, and then registers the class.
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
    /// Gives the last key another name than its member has.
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

/// Runs the RECORD block of a class. Called before main begins.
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
