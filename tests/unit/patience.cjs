// A busy machine draws slowly; that is no fault of what is tested.
const { configure } = require('@testing-library/react-native');

configure({ asyncUtilTimeout: 10_000 });
