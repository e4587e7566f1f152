/*
 * Registers DontDestroy as a component and does nothing else.
 */
#include "app/DontDestroy.h"

#include "engine/template/Templates.h"

COMPONENT(DontDestroy);
