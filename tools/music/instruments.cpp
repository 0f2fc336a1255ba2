#include "tools/music/instruments.h"

#include <map>
#include <stdexcept>
#include <string>

namespace music {

const Instrument& InstrumentOf(std::string_view name)
{
    static const std::map<std::string_view, Instrument> instruments {
        { "celesta", { 8, 84 } }, { "glockenspiel", { 9, 88 } }, { "music-box", { 10, 84 } }, { "vibraphone", { 11, 72 } },
        { "marimba", { 12, 67 } }, { "bells", { 14, 72 } }, { "dulcimer", { 15, 74 } }, { "accordion", { 21, 74, true } },
        { "guitar", { 24, 64 } }, { "double-bass", { 32, 40 } }, { "violin", { 40, 77, true } }, { "viola", { 41, 67, true } },
        { "cello", { 42, 60, true } }, { "double-basses", { 43, 40, true } }, { "tremolo", { 44, 67 } }, { "pizzicato", { 45, 62 } },
        { "harp", { 46, 69 } }, { "strings", { 48, 72, true } }, { "choir", { 52, 67, true } }, { "trumpet", { 56, 72, true } },
        { "trombone", { 57, 57, true } }, { "horn", { 60, 62, true } }, { "brass", { 61, 66, true } }, { "oboe", { 68, 76, true } },
        { "english-horn", { 69, 69, true } }, { "bassoon", { 70, 57, true } }, { "clarinet", { 71, 70, true } },
        { "piccolo", { 72, 88, true } }, { "flute", { 73, 77, true } }, { "recorder", { 74, 77, true } }, { "pan-flute", { 75, 76, true } },
        { "whistle", { 78, 84, true } }, { "ocarina", { 79, 76, true } }, { "fiddle", { 110, 74, true } },
        { "drums", { 48, 60 } }, // the number of the orchestra's drums
    };
    const auto found = instruments.find(name);
    if (found == instruments.end())
        throw std::runtime_error("there is no instrument " + std::string(name));
    return found->second;
}

}
