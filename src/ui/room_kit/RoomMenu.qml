import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The room's menus in sections: [{header, rows: [{value, text, …}]}], with rows as AnchoredMenu has
// them. Sections without anything leave no trace.
AnchoredMenu {
    id: menu

    property var sections: []

    function showSections(item: Item, list: var) {
        sections = list;
        if (entries.length > 0)
            openAt(item);
    }

    Theme.isDark: true
    minimumWidth: 274
    entries: {
        const list = [];
        for (const section of sections) {
            const rows = section.rows ?? [];
            if (rows.length === 0 && !section.header)
                continue;
            if (list.length > 0)
                list.push({ separator: true });
            if (section.header)
                list.push({ section: section.header });
            list.push(...rows);
        }
        return list;
    }
}
