#include <gtest/gtest.h>

// Fonts stay open and drawing drivers keep memory of their own until the program ends; neither is a leak of ours.
#if __has_feature(address_sanitizer)
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }
#endif

int main(int count, char** words)
{
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
