#pragma once

void AddAppComponentTypes();                    // of this folder and all below it
