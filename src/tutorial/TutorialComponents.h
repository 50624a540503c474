#pragma once

void AddTutorialComponentTypes();               // of this folder
