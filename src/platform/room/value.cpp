#include "platform/room/value.h"

#include "platform/room/visit.h"

#include <fmt/format.h>

namespace room {

bool Value::operator==(const Value& other) const
{
    return kind_ == other.kind_ && Visit([&]<class T>(const T& held) { return held == other.Get<T>(); });
}

void Value::ThrowWrongType(const std::type_info& wanted) const
{
    const std::type_info& held = Visit([](const auto& value) -> const std::type_info& { return typeid(value); });
    throw std::invalid_argument(fmt::format("a value holds {}, not {}", IsNothing() ? "nothing" : TypeName(held), TypeName(wanted)));
}

template <class T>
std::shared_ptr<const void> Value::Stored(T value)
{
    return std::make_shared<const T>(std::move(value));
}
template std::shared_ptr<const void> Value::Stored(std::string);
template std::shared_ptr<const void> Value::Stored(std::vector<int32_t>);
template std::shared_ptr<const void> Value::Stored(std::vector<std::string>);
template std::shared_ptr<const void> Value::Stored(std::vector<Value>);
template std::shared_ptr<const void> Value::Stored(Ptr<Player>);
template std::shared_ptr<const void> Value::Stored(Name);
template std::shared_ptr<const void> Value::Stored(Record);

SharedNames sharedNames;

void SharedNames::Set(std::vector<std::string> names)
{
    names_ = std::move(names);
    numbers_.clear();
    checksum_ = 0;
    for (size_t i = 0; i < names_.size(); ++i) {
        numbers_[names_[i]] = static_cast<uint16_t>(i);
        for (const char letter : names_[i] + '\n')
            checksum_ = checksum_ * 31 + static_cast<uint8_t>(letter);
    }
}

std::optional<uint16_t> SharedNames::NumberOf(const std::string& name) const
{
    const auto found = numbers_.find(name);
    return found == numbers_.end() ? std::nullopt : std::optional(found->second);
}

}
