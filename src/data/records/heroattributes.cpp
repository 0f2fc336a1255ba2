#include "pet.h"

::Property User_pet::Property() const { throw std::logic_error("not built yet"); }
