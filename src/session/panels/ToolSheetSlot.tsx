// The place in which the session's tools open.
export function ToolSheetSlot() {
  return null;
}
