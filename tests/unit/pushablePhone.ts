// A real phone that lets notifications through and has a push token. A test imports this before any
// of the app's code.
jest.mock('#/platform/device/deviceFacts', () => ({
  isPhysicalDevice: true,
  deviceName: 'Phone',
  androidId: () => null,
}));
jest.mock('#/platform/notifications/notifications', () => ({
  createAlertChannel: async () => undefined,
  notificationPermission: async () => 'granted',
  pushToken: async () => 'push-token',
  decideWhatShows: () => undefined,
  onNotification: () => () => undefined,
}));
