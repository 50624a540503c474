#pragma once

// The frames in which screens come up, each for the first time: their template is read, their pictures are unpacked.
bool ShowOpenings();
