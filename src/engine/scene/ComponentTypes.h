#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>
#include "engine/TypeName.h"

class Component;
class FieldBinder;  // finds the values and references of fields in a template
struct FieldAccess; // one field of a component by name, for animations and the developer's overlay

// Describes a type of component. It is generated from the class and its FIELDS (see ComponentFields.h).
struct ComponentType {
    std::string_view name;
    std::unique_ptr<Component> (*create)();
    void (*read)(Component&, FieldBinder&);
    void (*copy)(const Component& from, Component& to);
    void (*eachField)(Component&, const std::function<void(const FieldAccess&)>&);
    size_t number = nextNumber++; // number of this type, counted from 0
    static inline size_t nextNumber = 0;
};

template<class T> const ComponentType& DescribeComponent(); // defined in ComponentFields.h

// All types of components that templates can name. Each folder registers its own in one place at start-up:
//
//     #include "engine/scene/ComponentFields.h"
//     void AddUiComponents() { ComponentTypes::Add<BankPopup, CoinsPane, Tooltip>(); }
//
// Only that one file needs ComponentFields.h.
class ComponentTypes {
public:
    template<class... T> static void Add() { (Register(TypeName<T>(), Slot<T>() = &DescribeComponent<T>()), ...); }
    template<class T> static const ComponentType& Of() {
        const ComponentType* type = Slot<T>();
        return type ? *type : Missing(TypeName<T>());
    }
    static const ComponentType* Find(std::string_view name);
    static std::vector<const ComponentType*> All(); // sorted by name

private:
    template<class T> static const ComponentType*& Slot() {
        static const ComponentType* type = nullptr;
        return type;
    }
    static void Register(std::string_view name, const ComponentType* type);
    [[noreturn]] static const ComponentType& Missing(std::string_view name);
};
