#include "platform/tests/ownfolder.h"

#include <gtest/gtest.h>

int main(int count, char** words)
{
    const OwnFolder folder;
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
