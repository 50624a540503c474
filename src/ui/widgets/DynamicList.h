#pragma once
#include "engine/json/JsonValue.h"
#include "engine/ui/ScrollView.h"

// A list in a scroll view that creates items only for the rows near the visible ones. An item is filled once and kept.
class DynamicList : public Component {
public:
    using Row = JsonValue; // a JSON object with any members
    using Filler = std::function<void(SceneObject& item, const Row& row)>;
    // The space between two items. The first item's top is cut off by half of this space, so the top of an item should be empty.
    float gap = 3;
    Ref<RectTransform> itemTemplate;
    FIELDS(gap, itemTemplate)

    void Initialize(std::vector<Row> newData, Filler newFiller); // call it once

private:
    struct MinMax {
        int min, max; // both inclusive
    };
    void Render();
    MinMax GetMinMax() const;
    void ActivateOrCreateTableItem(int index);

    std::vector<Row> data;
    Filler filler;
    Ref<ScrollView> view;
    std::map<int, Ref<SceneObject>> tableItems; // all items that have been created so far
    std::vector<int> visibleRecords;
    float itemHeight = 0;
};

// Fills the template DemoList with a thousand numbers, to show how to build such a list.
class DemoStarterDynamicList : public Component {
public:
    Ref<DynamicList> list;
    FIELDS(list)
    void OnStarted() override;
};
