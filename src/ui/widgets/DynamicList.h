#pragma once
#include "engine/JsonValue.h"
#include "engine/ui/ScrollView.h"

// A list in a scroll view that makes an item only for the rows near what is seen. An item is filled once and kept.
class DynamicList : public Component {
public:
    using Row = JsonValue;                              // an object of any members
    using Filler = std::function<void(SceneObject& item, const Row& row)>;
    float gap = 3;                                      // between the items; half of it is cut off the first: leave that free there
    Ref<RectTransform> itemTemplate;
    FIELDS(gap, itemTemplate)

    void Initialize(std::vector<Row> newData, Filler newFiller);    // once

private:
    struct MinMax {
        int min, max;                                   // both are shown
    };
    void Render();
    MinMax GetMinMax() const;
    void ActivateOrCreateTableItem(int index);

    std::vector<Row> data;
    Filler filler;
    Ref<ScrollView> view;
    std::map<int, Ref<SceneObject>> tableItems;         // all that were ever made
    std::vector<int> visibleRecords;
    float itemHeight = 0;
};

// Fills a list with a thousand numbers, to show how one is put together: the template DemoList.
class DemoStarterDynamicList : public Component {
public:
    Ref<DynamicList> list;
    FIELDS(list)
    void OnStarted() override;
};
