#pragma once

// Drags each tool over a full board of the level editor that has seen 10,000 edits, and shows the slowest frame. Answers whether
// that took less than 4 ms.
bool ShowEditorStroke();
