// A text as a QR code: dark on white in either look, for that is what scanners read.
import { StyleSheet, View } from 'react-native';
import { toQR } from 'toqr';
import { LEFT_TO_RIGHT } from './leftToRight';
import { radius } from './theme';

const QUIET_MODULES = 2;
/** Closes the hairlines that rounding leaves between neighbours. */
const OVERLAP = 0.5;

type Run = [start: number, length: number];

/** The matrix at error correction level M: for each row, its runs of dark modules. */
function qrRuns(text: string): { size: number; rows: Run[][] } {
  const modules = toQR(text, 0);
  const size = Math.sqrt(modules.length);
  const rows = Array.from({ length: size }, (_, row) => {
    const line = modules.subarray(row * size, (row + 1) * size).join('');
    return [...line.matchAll(/1+/g)].map((run): Run => [run.index, run[0].length]);
  });
  return { size, rows };
}

type QrCodeViewProps = { value: string; size?: number; label?: string };

export function QrCodeView({ value, size = 200, label }: QrCodeViewProps) {
  const matrix = qrRuns(value);
  const module = size / (matrix.size + 2 * QUIET_MODULES);
  return (
    <View
      accessible
      role="img"
      aria-label={label}
      // A right-to-left layout would swap the sides, and mirror the code.
      {...LEFT_TO_RIGHT}
      style={[LEFT_TO_RIGHT.style, styles.code, { width: size, height: size }]}
    >
      {matrix.rows
        .flatMap((runs, row) => runs.map(([start, length]) => ({ row, start, length })))
        .map(({ row, start, length }) => (
          <View
            key={`${row} ${start}`}
            style={[
              styles.run,
              {
                left: (start + QUIET_MODULES) * module,
                top: (row + QUIET_MODULES) * module,
                width: length * module + OVERLAP,
                height: module + OVERLAP,
              },
            ]}
          />
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  code: { overflow: 'hidden', borderRadius: radius.sm, backgroundColor: '#fff' },
  run: { position: 'absolute', backgroundColor: '#0f172a' },
});
