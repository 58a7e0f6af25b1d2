// Every panel that a session opens over or beside its picture.
import { ToolSheetSlot } from './ToolSheetSlot';

export function SessionPanels() {
  return <ToolSheetSlot />;
}
