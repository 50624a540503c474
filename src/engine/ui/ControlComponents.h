#pragma once

void AddControlComponentTypes(); // buttons, sliders, scroll views, layout
