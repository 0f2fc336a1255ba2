#include "testing/garbled.h"

#include "platform/values/convert.h"

namespace {

constexpr uint32_t oneIn = 10;

/// Returns a wrong value: the right one in another form that a careless server might send, or something entirely different.
json::value Wrong(const json::value& right, std::mt19937& dice)
{
    switch (dice() % 12) {
    case 0: return nullptr;
    case 1: return "";
    case 2: return right.is_string() ? json::value(7) : json::value(values::TextForm(right));
    case 3: return json::array { right };
    case 4: return json::object { { "id", right } };
    case 5: return json::array();
    case 6: return json::object();
    case 7: return -1;
    case 8: return INT32_MAX;
    case 9: return INT64_MIN;
    case 10: return 1e300;
    default: return "x:,|;{0}#-1";
    }
}

/// Replaces random values by wrong ones, and leaves out some members of objects.
void Garble(json::value& value, std::mt19937& dice)
{
    if (dice() % oneIn == 0) {
        value = Wrong(value, dice);
    } else if (json::array* list = value.if_array()) {
        for (json::value& part : *list)
            Garble(part, dice);
    } else if (json::object* object = value.if_object()) {
        json::object kept;
        for (auto& [name, part] : *object) {
            if (dice() % (3 * oneIn) == 0)
                continue;
            Garble(part, dice);
            kept[name] = std::move(part);
        }
        *object = std::move(kept);
    }
}

}

json::value Garbled(const json::value& content, std::mt19937& dice)
{
    json::value garbled = content;
    Garble(garbled, dice);
    return garbled != content ? garbled : Wrong(content, dice);
}
