#include "ui/common/widgets/memberwatch.h"

DESCRIBE(MemberWatch)
