#include "ui/common/persons/personname.h"

DESCRIBE(PersonName, text, color, Hush)

void PersonName::Say(const std::string& line)
{
    words = line;
    CancelLater("Hush");
    Later(2.5 + double(line.size()) * 0.05, "Hush");
}
