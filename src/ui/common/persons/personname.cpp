#include "ui/common/persons/personname.h"

DESCRIBE(PersonName, text, color)
