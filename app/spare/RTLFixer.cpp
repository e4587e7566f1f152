/*
 * Registers three components that add nothing of their own to Component.
 */
#include "app/spare/RTLFixer.h"

#include "engine/template/Templates.h"

COMPONENT(FixUIText);
COMPONENT(TextMeshAutoWrap);
COMPONENT(ChangeAlignmentForUrdu);
