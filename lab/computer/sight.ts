// What a test sees when it looks at the computer.
import type { Sight, Viewer } from './control.ts';
import { PushButton } from './desktop/PushButton.ts';
import { ScrollList } from './desktop/ScrollList.ts';
import { TextField } from './desktop/TextField.ts';
import type { Machine } from './Machine.ts';
import type { ViewerSession } from './ViewerSession.ts';

export function lookAtViewer(session: ViewerSession): Viewer {
  const { connected, channels, displayId, posture, safetyCode, speaks, loudness } = session;
  const { viewerId, requesterEmail, unattended, guest, toolsOnly } = session.request;
  return {
    ...{ viewerId, requesterEmail, unattended, guest, toolsOnly, ...posture },
    ...{ connected, channels, displayId, safetyCode, speaks, loudness },
  };
}

type MachineSight = Omit<
  Sight,
  | 'starts'
  | 'online'
  | 'crashes'
  | 'blackScreen'
  | 'asking'
  | 'viewers'
  | 'transfers'
  | 'partialFiles'
>;

export function lookAtMachine({ desktop, clipboard, locked, watermarks }: Machine): MachineSight {
  const sight: MachineSight = {
    locked,
    watermarks: [...watermarks.values()],
    clipboard: clipboard.text,
    texts: {},
    presses: {},
    firstRows: {},
    places: {},
    pointer: desktop.pointer,
    heldKeys: desktop.keyboard.held,
    heldButtons: desktop.heldButtons,
  };
  for (const { id: displayId, windows } of desktop.displays) {
    for (const { widgets, x, y } of windows) {
      for (const widget of widgets) {
        const { name, area } = widget;
        const middle = { x: x + area.x + area.width / 2, y: y + area.y + area.height / 2 };
        sight.places[name] = { displayId, ...middle };
        if (widget instanceof TextField) sight.texts[name] = widget.text;
        if (widget instanceof PushButton) sight.presses[name] = { ...widget.presses };
        if (widget instanceof ScrollList) sight.firstRows[name] = widget.firstRow;
      }
    }
  }
  return sight;
}
