// The window's size and insets as the app starts, so that its first picture needn't wait for them.
export { initialWindowMetrics as startMetrics } from 'react-native-safe-area-context';
