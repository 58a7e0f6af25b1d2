import { render, screen } from '@testing-library/react-native';
import jsQR from 'jsqr';
import { StyleSheet } from 'react-native';
import { QrCodeView } from './QrCodeView';

test('a scanner reads from what is drawn the text that was given', async () => {
  const value = 'zqr://client-station/ABCD-EFGH-JKMN-PQRS';
  const size = 200;
  await render(<QrCodeView value={value} size={size} />);
  const pixels = new Uint8ClampedArray(size * size * 4).fill(255);
  for (const run of screen.getByRole('img').children) {
    if (typeof run === 'string') continue;
    const { left, top, width, height } = StyleSheet.flatten(run.props.style);
    for (let y = Math.round(top); y < Math.round(top + height); y++) {
      pixels.fill(0, (y * size + Math.round(left)) * 4, (y * size + Math.round(left + width)) * 4);
    }
  }
  expect(jsQR(pixels, size, size)?.data).toBe(value);
});
