#pragma once

// Registers this folder's component types, so that templates can use them. Also makes the lower layers translate the labels of
// templates, and sets the names of the units of time. Call it once, at the start.
void AddUiComponentTypes();
