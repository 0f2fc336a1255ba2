#pragma once

#include "platform/room/value.h"

namespace room {

template <class Call>
decltype(auto) Value::Visit(Call&& call) const
{
    switch (kind_) {
    case Kind::Bool: return call(Get<bool>());
    case Kind::Byte: return call(Get<uint8_t>());
    case Kind::Short: return call(Get<int16_t>());
    case Kind::Int: return call(Get<int32_t>());
    case Kind::Float: return call(Get<float>());
    case Kind::Text: return call(Get<std::string>());
    case Kind::Ints: return call(Get<std::vector<int32_t>>());
    case Kind::Texts: return call(Get<std::vector<std::string>>());
    case Kind::List: return call(Get<std::vector<Value>>());
    case Kind::Vector: return call(Get<glm::vec3>());
    case Kind::Rotation: return call(Get<glm::quat>());
    case Kind::Player: return call(Get<Ptr<Player>>());
    case Kind::Name: return call(Get<Name>());
    case Kind::Record: return call(Get<Record>());
    default: return call(Get<std::monostate>());
    }
}

}
