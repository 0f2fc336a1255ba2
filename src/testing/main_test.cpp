#include "platform/tests/runtests.h"
#include "servers/process.h"
#include "testing/rehearsal.h"

// Leaks aren't checked, as fonts stay open and display drivers keep memory of their own until the program ends.
#if __has_feature(address_sanitizer)
extern "C" const char* __asan_default_options() { return "detect_leaks=0:external_symbolizer_path=/usr/bin/llvm-symbolizer-19"; }
#endif

int main(int count, char** words)
{
    if (count >= 3 && std::string_view(words[1]) == "--serve") { // the server process of a test
        server::Serve(words[2], std::filesystem::path(words[2]) / "content", count > 3 ? words[3] : "");
        return 0;
    }
    if (tour::RehearseFor(count, words))
        return 0;
    return RunTests(count, words);
}
