/*
 * Shows a role's head icon; the role needs a base row.
 */
#include "rolefigure.h"

#include "data/ports/dataport.h"
#include "data/tables/heroes.h"
#include "petport.h"

DESCRIBE(RoleFigure)

void RoleFigure::Show(int32_t role) { src = "icon/head/" + DataPort::pet->SelectFirstBase(role)->urlPic; }
