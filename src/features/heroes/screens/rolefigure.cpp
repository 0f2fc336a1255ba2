#include "features/heroes/screens/rolefigure.h"

#include "features/heroes/model/rolelooks.h"

DESCRIBE(RoleFigure)

void RoleFigure::ShowRole(int32_t role) { Show(stage::FigureText::Read(RoleLooks::Of(role))); }
