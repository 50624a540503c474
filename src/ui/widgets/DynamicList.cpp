#include "ui/widgets/DynamicList.h"
#include "engine/draw/Label.h"
#include "foundation/CollectionUtils.h"

void DynamicList::Initialize(std::vector<Row> newData, Filler newFiller) {
    data = std::move(newData);
    filler = std::move(newFiller);
    view = object->Need<ScrollView>();
    itemHeight = itemTemplate->Size().y;
    view->content->SetSizeDelta({view->viewport->Size().x, 2 * gap + (itemHeight + gap) * static_cast<float>(data.size())});
    view->onValueChanged.Add(this, [this](Vec2) { Render(); });
    Render();
}

DynamicList::MinMax DynamicList::GetMinMax() const {
    const int windowSize = static_cast<int>(std::ceil(view->viewport->Size().y / itemHeight)); // items that fit into the view
    const float middle = view->content->AnchoredPosition().y + view->viewport->Size().y / 2;
    const int center = static_cast<int>(middle / view->content->Size().y * static_cast<float>(data.size())), half = windowSize / 2;
    return {std::max(0, center - half - 1), std::min(center + half + 1, static_cast<int>(data.size()) - 1)};
}

void DynamicList::Render() {
    if (data.empty()) return;
    const auto [min, max] = GetMinMax();
    std::erase_if(visibleRecords, [&](int index) {
        if (index >= min && index <= max) return false;
        tableItems[index]->SetActive(false);
        return true;
    });
    for (int index = min; index <= max; ++index) {
        if (Contains(visibleRecords, index)) continue;
        ActivateOrCreateTableItem(index);
        visibleRecords.push_back(index);
    }
}

void DynamicList::ActivateOrCreateTableItem(int index) {
    Ref<SceneObject>& item = tableItems[index];
    if (!item) {
        item = itemTemplate->object->Copy(view->content.get());
        item->transform->SetLocalPosition({0, gap - (itemHeight + gap) * (static_cast<float>(index) + 0.5f), 0});
        item->transform->SetLocalScale(1);
        item->name = std::to_string(index);
        if (filler) filler(*item, data[static_cast<size_t>(index)]);
    }
    item->SetActive(true);
}

void DemoStarterDynamicList::OnStarted() {
    std::vector<DynamicList::Row> rows;
    for (int i = 0; i < 1000; ++i) rows.push_back(JsonValue::Object({{"id", std::to_string(i)}}));
    list->Initialize(std::move(rows),
                     [](SceneObject& item, const DynamicList::Row& row) { item.GetInChildren<Label>(true)->SetText(row["id"].Text()); });
}
