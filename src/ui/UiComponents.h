#pragma once

// The kinds of components of this folder, for templates; and what the engine asks back (translated labels). Once, at start.
void AddUiComponentTypes();
