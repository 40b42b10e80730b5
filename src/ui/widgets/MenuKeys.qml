import QtQuick
import Palvora.Texts
import Palvora.Widgets

// The keyboard of a menu, whatever its rows look like: arrows, Tab, Home, End and first letters move
// between everything in it that can be pressed.
FocusScope {
    id: keys

    property string typed

    // In the order they are seen.
    function rows(item: Item): var {
        let found = [];
        for (let i = 0; i < item.children.length; ++i) {
            const child = item.children[i];
            if (!child.visible || !child.enabled)
                continue;
            if (child instanceof Pressable)
                found.push(child);
            else
                found = found.concat(rows(child));
        }
        return found;
    }
    // From the row with the keyboard, or from outside the menu.
    function step(by: int, reason: int) {
        const all = rows(keys);
        const from = all.findIndex(row => row.activeFocus);
        if (all.length > 0)
            all[from < 0 && by < 0 ? all.length - 1 : (from + by + all.length) % all.length].forceActiveFocus(reason);
    }
    function find(letter: string) {
        typed += letter.toLocaleLowerCase();
        pause.restart();
        const all = rows(keys);
        // The same letter again goes on to the next row that begins with it.
        const wanted = typed.split(typed[0]).join("") === "" ? typed[0] : typed;
        const from = Math.max(0, all.findIndex(row => row.activeFocus) + (wanted.length === 1 ? 1 : 0));
        const hit = all.slice(from).concat(all.slice(0, from)).find(row => row.text.toLocaleLowerCase().startsWith(wanted));
        hit?.forceActiveFocus(Qt.TabFocusReason);
    }

    // A menu begins at its first row, not where it was left.
    function forget(item: Item) {
        for (let i = 0; i < item.children.length; ++i) {
            const child = item.children[i];
            if (child instanceof Pressable)
                child.focus = false;
            else
                forget(child);
        }
    }
    onVisibleChanged: if (!visible) forget(keys)

    Keys.onPressed: event => {
        const right = Texts.rightToLeft ? -1 : 1;
        const moves = { [Qt.Key_Down]: 1, [Qt.Key_Tab]: 1, [Qt.Key_Right]: right,
                        [Qt.Key_Up]: -1, [Qt.Key_Backtab]: -1, [Qt.Key_Left]: -right };
        if (event.key in moves)
            step(moves[event.key], Qt.TabFocusReason);
        else if (event.key === Qt.Key_Home)
            rows(keys)[0]?.forceActiveFocus(Qt.TabFocusReason);
        else if (event.key === Qt.Key_End)
            rows(keys).slice(-1)[0]?.forceActiveFocus(Qt.TabFocusReason);
        else if (event.text.trim() > " " && !(event.modifiers & (Qt.ControlModifier | Qt.AltModifier)))
            find(event.text);
        else
            return;
        event.accepted = true;
    }

    Timer {
        id: pause
        interval: 800
        onTriggered: keys.typed = ""
    }
}
