// The window's size as the app starts, so that its first picture needn't wait for a measurement.
const { innerWidth: width, innerHeight: height } = window;

export const startMetrics = {
  frame: { x: 0, y: 0, width, height },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};
