// The drawing library's native half is not here. An image "decodes" when it begins like a JPEG.
jest.mock('@shopify/react-native-skia', () => {
  const { createElement } = require('react');
  const { View } = require('react-native');
  const isJpeg = (bytes) => bytes[0] === 0xff && bytes[1] === 0xd8;
  return {
    Canvas: (props) => createElement(View, props),
    Image: ({ x, y, width, height }) =>
      createElement(View, { testID: 'drawn frame', style: { left: x, top: y, width, height } }),
    Skia: {
      Data: { fromBytes: (bytes) => ({ bytes, dispose() {} }) },
      Image: {
        MakeImageFromEncoded: ({ bytes }) => (isJpeg(bytes) ? { bytes, dispose() {} } : null),
      },
    },
  };
});
