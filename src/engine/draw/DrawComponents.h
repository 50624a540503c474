#pragma once

void AddDrawComponentTypes(); // pictures, texts, cameras, canvases
