pragma Singleton
import QtQuick
import Palvora.Pages.Whiteboard
import Palvora.Texts
import Palvora.Widgets

// What those who lead the meeting decide about the board, and what they are asked before.
QtObject {
    function ask(tools: WhiteboardToolbarModel, title: string, body: string, confirm: string, act: var) {
        const board = tools.board;
        Modals.confirm({ title: title, body: body, confirmLabel: confirm, kind: AppModalKind.Destructive }, yes => {
            if (yes === true && tools?.board === board)
                act();
        });
    }

    function entries(tools: WhiteboardToolbarModel): var {
        const all = tools.allowsAll;
        return [{
            icon: all ? "users" : "user",
            text: all ? Texts.room_whiteboardEveryoneCanDraw : Texts.room_whiteboardHostOnlyDraw,
            run: () => tools.allowAll(!all)
        }, {
            icon: "broom",
            text: Texts.room_whiteboardClearParticipants,
            run: () => ask(tools, Texts.room_whiteboardClearParticipantsTitle, Texts.room_whiteboardClearParticipantsBody,
                           Texts.room_whiteboardClearParticipants, () => tools.clearParticipantInk())
        }, {
            icon: "trash",
            text: Texts.room_whiteboardClear,
            destroys: true,
            run: () => ask(tools, Texts.room_whiteboardClearTitle, Texts.room_whiteboardClearBody,
                           Texts.room_whiteboardClear, () => tools.clear())
        }, {
            icon: "x",
            text: Texts.room_whiteboardClose,
            enabled: !tools.closing,
            danger: true,
            destroys: true,
            run: () => tools.closeBoard()
        }];
    }
}
