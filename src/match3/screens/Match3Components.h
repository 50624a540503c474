#pragma once

void AddMatch3ComponentTypes();                 // of this folder
