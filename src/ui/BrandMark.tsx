// The app's own icon.
import { Image, View } from 'react-native';
import { shadow } from './theme';

export function BrandMark({ size = 72 }: { size?: number }) {
  const borderRadius = 0.24 * size;
  return (
    <View aria-hidden style={[{ width: size, height: size, borderRadius }, shadow(2)]}>
      <Image
        accessibilityIgnoresInvertColors
        source={require('../../assets/icon.png')}
        style={{ width: size, height: size, borderRadius }}
      />
    </View>
  );
}
