// Stands where a sheet is still to be built: it names it and can be closed.
import { BottomSheet } from '#/ui/BottomSheet';

type ComingSheetProps = { visible: boolean; title: string; onClose: () => void };

export function ComingSheet(sheet: ComingSheetProps) {
  return <BottomSheet {...sheet}>{null}</BottomSheet>;
}
