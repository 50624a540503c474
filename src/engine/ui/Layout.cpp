#include "engine/ui/Layout.h"
#include <cmath>
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/scene/World.h"

// ---- groups

void LayoutGroup::OnEnabled() {
    Transform* above = transform->Parent(); // a group directly above also lays out this one
    if (!above || !above->object->Get<LayoutGroup>()) Layout::RebuildNow(GetRectTransform());
}

std::vector<RectTransform*> LayoutGroup::LaidOut() const {
    std::vector<RectTransform*> found;
    for (Transform* child : transform->Children()) {
        auto* rect = CastTo<RectTransform>(*child);
        if (!rect || !child->object->IsActive()) continue;
        auto* element = child->object->Get<LayoutElement>();
        if (!element || !element->ignoreLayout) found.push_back(rect);
    }
    return found;
}
float LayoutGroup::Fraction(int axis) const {
    int value = static_cast<int>(childAlignment);
    return static_cast<float>(axis == 0 ? value % 3 : value / 3) * 0.5f;
}
float LayoutGroup::OwnSize(int axis) const {
    Vec2 size = GetRectTransform().Size();
    return axis == 0 ? size.x : size.y;
}
float LayoutGroup::StartOffset(int axis, float blockSize) const {
    return padding[static_cast<size_t>(axis) * 2] + (OwnSize(axis) - blockSize - Padding(axis)) * Fraction(axis);
}

LayoutSizes LineLayout::ChildSizes(const RectTransform& child, int axis) const {
    if (controlSize[axis]) return Layout::SizesOf(child, axis);
    const float size = axis == 0 ? child.Size().x : child.Size().y;
    return {size, size, 0};
}

void LineLayout::Measure(int axis) {
    LayoutSizes sum;
    bool along = (axis == 1) == vertical;
    auto children = LaidOut();
    for (RectTransform* child : children) {
        const LayoutSizes own = ChildSizes(*child, axis);
        if (along) {
            sum.minimum += own.minimum;
            sum.preferred += own.preferred;
            sum.flexible += own.flexible;
        } else sum = {std::max(sum.minimum, own.minimum), std::max(sum.preferred, own.preferred), std::max(sum.flexible, own.flexible)};
    }
    float more = Padding(axis) + (along && !children.empty() ? spacing * static_cast<float>(children.size() - 1) : 0);
    sizes[axis] = {sum.minimum + more, sum.preferred + more, sum.flexible};
}

void LineLayout::Arrange(int axis) {
    const auto children = LaidOut();
    if (children.empty()) return;
    if ((axis == 1) == vertical) ArrangeAlong(axis, children);
    else ArrangeAcross(axis, children);
}

void LineLayout::ArrangeAcross(int axis, const std::vector<RectTransform*>& children) const {
    const float room = OwnSize(axis) - Padding(axis);
    for (RectTransform* child : children) {
        const LayoutSizes own = ChildSizes(*child, axis);
        const bool fills = controlSize[axis] && (expand[axis] || own.flexible > 0);
        const float size = fills ? room : std::clamp(own.preferred, own.minimum, std::max(own.minimum, room));
        PlaceChild(*child, axis, StartOffset(axis, size), size);
    }
}

void LineLayout::ArrangeAlong(int axis, const std::vector<RectTransform*>& children) const {
    const float left = OwnSize(axis) - sizes[axis].preferred; // below 0: children shrink towards their minimum sizes
    const float between = sizes[axis].preferred - sizes[axis].minimum,
                tight = left < 0 && between > 0 ? std::clamp(1 + left / between, 0.0f, 1.0f) : 1;
    auto shareOf = [&](const LayoutSizes& own) { return expand[axis] ? std::max(1.0f, own.flexible) : own.flexible; };
    float shares = 0;
    for (RectTransform* child : children) shares += shareOf(ChildSizes(*child, axis));
    const bool fills = left > 0 && shares > 0 && controlSize[axis];
    float place = fills || left < 0 ? padding[static_cast<size_t>(axis) * 2] : StartOffset(axis, sizes[axis].preferred - Padding(axis));
    for (RectTransform* child : children) {
        const LayoutSizes own = ChildSizes(*child, axis);
        float size = Lerp(own.minimum, own.preferred, tight);
        if (fills) size += left * shareOf(own) / shares;
        PlaceChild(*child, axis, place, size);
        place += size + spacing;
    }
}

int GridLayout::Columns(size_t count) const {
    if (columns > 0) return columns;
    int fit = static_cast<int>((OwnSize(0) - Padding(0) + spacing.x + 0.001f) / (cellSize.x + spacing.x));
    return std::clamp(fit, 1, std::max(1, static_cast<int>(count)));
}
void GridLayout::Measure(int axis) {
    auto count = LaidOut().size();
    auto cells = static_cast<float>(axis == 0 ? (columns > 0 ? columns : static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count)))))
                                              : (static_cast<int>(count) + Columns(count) - 1) / Columns(count));
    float cell = axis == 0 ? cellSize.x : cellSize.y, gap = axis == 0 ? spacing.x : spacing.y;
    float size = Padding(axis) + std::max(0.0f, cells * (cell + gap) - gap);
    sizes[axis] = {axis == 0 && columns == 0 ? Padding(0) + cell : size, size, 0};
}
void GridLayout::Arrange(int axis) {
    auto children = LaidOut();
    int across = Columns(children.size()), count = static_cast<int>(children.size());
    int cells = axis == 0 ? std::min(across, count) : (count + across - 1) / across;
    float cell = axis == 0 ? cellSize.x : cellSize.y, gap = axis == 0 ? spacing.x : spacing.y;
    float start = StartOffset(axis, static_cast<float>(cells) * (cell + gap) - gap);
    for (int i = 0; i < count; ++i)
        PlaceChild(*children[static_cast<size_t>(i)], axis, start + static_cast<float>(axis == 0 ? i % across : i / across) * (cell + gap),
                   cell);
}

// ---- the two passes

LayoutSizes Layout::SizesOf(const RectTransform& rect, int axis) {
    LayoutSizes sizes;
    SceneObject& object = *rect.object;
    if (auto* group = object.Get<LayoutGroup>(); group && group->IsEnabled()) {
        sizes = group->sizes[axis];
    } else if (auto* label = object.Get<Label>()) {
        float room = axis == 1 && label->wrap ? rect.Size().x : 1e9f;
        Vec2 wanted = label->PreferredSize(room);
        sizes.preferred = axis == 0 ? wanted.x : wanted.y;
    } else if (auto* image = object.Get<Image>(); image && image->sprite && !image->sprite->nine) {
        sizes.preferred = axis == 0 ? image->sprite->size.x : image->sprite->size.y;
    }
    if (auto* element = object.Get<LayoutElement>()) {
        auto wish = [axis](Vec2 v, float& size) {
            if (float own = axis == 0 ? v.x : v.y; own >= 0) size = own;
        };
        wish(element->minimum, sizes.minimum);
        wish(element->preferred, sizes.preferred);
        wish(element->flexible, sizes.flexible);
    }
    sizes.preferred = std::max(sizes.preferred, sizes.minimum);
    return sizes;
}

// Measures from the leaves upwards, so that an object with a ContentFitter already has its size when the group above needs it.
static void MeasureTree(RectTransform& rect, int axis) {
    for (Transform* child : rect.Children())
        if (auto* below = CastTo<RectTransform>(*child); below && below->object->IsActive()) MeasureTree(*below, axis);
    if (auto* group = rect.object->Get<LayoutGroup>(); group && group->IsEnabled()) group->Measure(axis);
    if (auto* fitter = rect.object->Get<ContentFitter>(); fitter && fitter->IsEnabled() && (axis == 0 ? fitter->width : fitter->height))
        rect.SetSizeAlong(axis, Layout::SizesOf(rect, axis).preferred);
}
static void ArrangeTree(RectTransform& rect, int axis) {
    if (auto* group = rect.object->Get<LayoutGroup>(); group && group->IsEnabled()) group->Arrange(axis);
    for (Transform* child : rect.Children())
        if (auto* below = CastTo<RectTransform>(*child); below && below->object->IsActive()) ArrangeTree(*below, axis);
}
void Layout::RebuildNow(RectTransform& rect) {
    for (int axis : {0, 1}) {
        MeasureTree(rect, axis);
        ArrangeTree(rect, axis);
    }
}

// Everything that the layout of a tree depends on, as one number: its objects, the sizes they ask for, and the room they have.
struct Fingerprint {
    uint64_t hash = 14695981039346656037u;

    template<class T> void Mix(const T& value) {
        uint64_t bits = 0;
        static_assert(sizeof value <= sizeof bits);
        std::memcpy(&bits, &value, sizeof value);
        hash = (hash ^ bits) * 1099511628211u;
        hash ^= hash >> 32;
    }
    void MixTree(const RectTransform& rect) {
        Mix(rect.Size());
        auto* group = rect.object->Get<LayoutGroup>();
        if (group) {
            Mix(group->changes);
            Mix(group->IsEnabled());
        }
        for (Transform* child : rect.Children()) {
            auto* below = CastTo<RectTransform>(*child);
            if (!below || !below->object->IsActive()) continue;
            Mix(below);
            if (group || below->object->Get<ContentFitter>())
                for (int axis : {0, 1}) {
                    const LayoutSizes wish = Layout::SizesOf(*below, axis);
                    Mix(wish.minimum);
                    Mix(wish.preferred);
                    Mix(wish.flexible);
                }
            MixTree(*below);
        }
    }
    static uint64_t Of(const RectTransform& rect) {
        Fingerprint print;
        if (rect.object->Get<ContentFitter>())
            for (int axis : {0, 1}) print.Mix(Layout::SizesOf(rect, axis).preferred);
        print.MixTree(rect);
        return print.hash;
    }
};

static void RebuildChangedBelow(Transform& top) {
    if (!top.object->IsActive()) return;
    auto* rect = CastTo<RectTransform>(top);
    auto* group = rect ? rect->object->Get<LayoutGroup>() : nullptr;
    auto* fitter = rect && !group ? rect->object->Get<ContentFitter>() : nullptr;
    if (!group && !fitter) {
        for (Transform* child : top.Children()) RebuildChangedBelow(*child);
        return;
    }
    uint64_t& laidOutFor = group ? group->laidOutFor : fitter->laidOutFor;
    if (Fingerprint::Of(*rect) == laidOutFor) return;
    Layout::RebuildNow(*rect);
    laidOutFor = Fingerprint::Of(*rect); // so that the sizes that RebuildNow has set don't count as a change
}
void Layout::RebuildChanged() {
    for (Transform* root : World::Roots()) RebuildChangedBelow(*root);
}
