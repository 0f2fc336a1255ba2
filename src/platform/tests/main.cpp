#include "platform/tests/runtests.h"

int main(int count, char** words) { return RunTests(count, words); }
