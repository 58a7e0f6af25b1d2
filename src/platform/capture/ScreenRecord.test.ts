import type { ScreenRecord as Wrapper } from './ScreenRecord';

function load(native: object | null): typeof Wrapper {
  jest.resetModules();
  jest.doMock('../modules/nativeModule', () => ({ nativeModule: () => native }));
  return require('./ScreenRecord').ScreenRecord;
}

test.each([
  ['no module', null],
  [
    'a module that fails',
    {
      startRecording: () => Promise.reject(new Error('refused')),
      stopRecording: () => {
        throw new Error('no such method');
      },
      getImeInsetHeight: () => Promise.resolve('?'),
    },
  ],
])('%s answers neutrally', async (_what, native) => {
  const wrapper = load(native);
  expect(wrapper.isAvailable).toBe(native !== null);
  expect(await wrapper.start()).toBe(false);
  expect(await wrapper.stop()).toBeNull();
  expect(await wrapper.screenshot()).toBeNull();
  expect(await wrapper.getImeInsetHeight()).toBe(0);
});

test('a saved film needs an address or a name', async () => {
  const stopRecording = jest
    .fn()
    .mockResolvedValueOnce({ uri: 'content://1' })
    .mockResolvedValue({});
  const wrapper = load({ stopRecording });
  expect(await wrapper.stop()).toEqual({ uri: 'content://1', name: null });
  expect(await wrapper.stop()).toBeNull();
});
