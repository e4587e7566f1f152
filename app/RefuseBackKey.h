#pragma once

// Says in a toast that the back key does nothing here.
void RefuseBackKey();
