#pragma once

// Registers this folder's component types, so that templates can use them, and hands two things down to the layers below: how labels
// are translated, and the names of the units of time. Call it once, at the start.
void AddUiComponentTypes();
