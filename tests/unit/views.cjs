// React Native's own `View` over a stand-in of Android's. The preset has one for both, which takes any
// property as it comes.
jest.mock('../../node_modules/react-native/Libraries/Components/View/View', () =>
  jest.requireActual('../../node_modules/react-native/Libraries/Components/View/View'),
);
jest.mock('../../node_modules/react-native/Libraries/Components/View/ViewNativeComponent', () =>
  require('./native/NativeView'),
);
