/*
 * Holds the COMPONENT line for AppManager and none of its methods.
 */
#include "app/AppManager.h"

#include "engine/template/Templates.h"

COMPONENT(AppManager);
