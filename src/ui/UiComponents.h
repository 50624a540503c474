#pragma once

// Registers this folder's component types, so that templates can use them. Also tells the lower layers how to translate labels and what
// the units of time are called. Call it once, at the start.
void AddUiComponentTypes();
