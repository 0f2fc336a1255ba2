#include "core/log.h"
#include "tipport.h"

void TipPort::ViewData(Any, Loaded) { spdlog::info("ViewData"); }
void TipPort::ViewItem(Any, Loaded) { spdlog::info("ViewItem"); }
void TipPort::ShowTipAll(Any) { spdlog::info("ShowTipAll"); }
