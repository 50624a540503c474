#pragma once

// Drags each tool over a full board in the level editor after 10,000 edits, and prints the slowest frame. Returns whether it took less
// than 2 ms.
bool ShowEditorStroke();
