/*
 * Registers DontDestroy as a component; its behaviour comes from WholeRun.
 */
#include "app/spare/DontDestroy.h"

#include "engine/template/Templates.h"

COMPONENT(DontDestroy);
