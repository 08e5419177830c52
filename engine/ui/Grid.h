#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/arrange.h"

namespace tess {

// Puts the active children of its object in order, in lines from left to right and downwards, within the widget of its
// object or from the object's place on. Children with margins are left alone. It follows changes by itself; code that
// moved children can call layoutNow(). Switched off, it leaves them where they are.
class Grid : public Component {
    COMPONENT(Grid, Component)

public:
    static Grid& standIn() { return standInOf<Grid>(); }

    int columns() const { return rules_.columns; }    // 0: all in one line
    void setColumns(int columns) { change(rules_.columns, columns); }
    Vector2 cell() const { return rules_.cell; }    // 0 0: as large as its contents
    void setCell(Vector2 cell) { change(rules_.cell, cell); }
    bool even() const { return rules_.even; }    // the columns share the width evenly
    void setEven(bool even) { change(rules_.even, even); }
    float gap() const { return rules_.gap; }
    void setGap(float gap) { change(rules_.gap, gap); }
    Padding padding() const { return rules_.padding; }
    void setPadding(Padding padding) { change(rules_.padding, padding); }
    Align align() const { return rules_.align; }
    void setAlign(Align align) { change(rules_.align, align); }
    AlignY alignY() const { return rules_.alignY; }
    void setAlignY(AlignY align) { change(rules_.alignY, align); }
    bool sorted() const { return sorted_; }    // by name
    void setSorted(bool sorted) { change(sorted_, sorted); }

    void layoutNow();
    std::vector<Ref<Object>> items() const;    // in their order

protected:
    void enabled() override { layoutSoon(); }
    void disabled() override { layoutSoon(); }

private:
    friend class Layout;
    template<class T>
    void change(T& field, T value) {
        if (assign(*this, field, value)) layoutSoon();
    }
    void layoutSoon();
    Widget& area();
    bool takes(const Object& child) const;
    Widget::Wanted wanted(Vector2 room) const;
    void layOut(Widget& area);
    GridLayout arrangeIn(Vector2 room, const std::vector<Ref<Object>>& items) const;

    GridRules rules_;
    bool sorted_ = false;
};

}
