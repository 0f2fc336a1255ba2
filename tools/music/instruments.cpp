#include "tools/music/instruments.h"

#include <map>
#include <stdexcept>
#include <string>

namespace music {

const Instrument& InstrumentOf(std::string_view name)
{
    static const std::map<std::string_view, Instrument> instruments {
        { "celesta", { 8, 84 } },
        { "vibraphone", { 11, 72 } },
        { "marimba", { 12, 67 } },
        { "dulcimer", { 15, 74 } },
        { "accordion", { 21, 74 } },
        { "guitar", { 24, 64 } },
        { "double-bass", { 32, 40 } },
        { "violin", { 40, 77 } },
        { "cello", { 42, 48 } },
        { "double-basses", { 43, 40 } },
        { "tremolo", { 44, 67 } },
        { "pizzicato", { 45, 62 } },
        { "harp", { 46, 69 } },
        { "strings", { 48, 72 } },
        { "choir", { 52, 67 } },
        { "trumpet", { 56, 72 } },
        { "trombone", { 57, 60 } },
        { "horn", { 60, 66 } },
        { "brass", { 61, 66 } },
        { "oboe", { 68, 76 } },
        { "english-horn", { 69, 69 } },
        { "clarinet", { 71, 70 } },
        { "piccolo", { 72, 88 } },
        { "flute", { 73, 77 } },
        { "recorder", { 74, 77 } },
        { "pan-flute", { 75, 76 } },
        { "ocarina", { 79, 76 } },
    };
    const auto found = instruments.find(name);
    if (found == instruments.end())
        throw std::runtime_error("there is no instrument " + std::string(name));
    return found->second;
}

}
