import { type BannerState, sessionBanners, topBannersPlacement } from './banners';

describe('the banners', () => {
  const quiet: BannerState = {
    viewOnly: false,
    permLevel: 'full',
    micOn: false,
    micWasCut: false,
    blackScreenOn: false,
    controlAvailable: null,
    neverControlled: false,
    tellsNoControl: false,
    rebootRequested: false,
    lockHandoff: null,
    preloginLocked: false,
    cameraSource: false,
  };

  test.each([
    [
      'view-only hides the restriction',
      { permLevel: 'no_files_clipboard', viewOnly: true },
      ['session.viewOnlyActive'],
    ],
    [
      'the sign-in screen has taken over',
      { lockHandoff: 'switching', preloginLocked: true },
      ['session.preloginViewOnly'],
    ],
    [
      'in their order',
      { cameraSource: true, micOn: true, controlAvailable: false },
      ['session.micLive', 'session.controlUnavailable', 'camera.viewerSourceCamera'],
    ],
    [
      'nobody can switch on what a phone lacks',
      { controlAvailable: false, neverControlled: true, tellsNoControl: true },
      ['session.neverControlled'],
    ],
    ['nothing to say', {}, []],
  ] as const)('%s', (_what, state, texts) => {
    expect(sessionBanners({ ...quiet, ...state }).map(({ text }) => text)).toEqual(texts);
  });

  test('lie below the top bar, or below the status bar once it is hidden', () => {
    const insets = { top: 24, left: 0, right: 30 };
    const shown = { toolbarVisible: true, topBarHeight: 56, insets };
    expect(topBannersPlacement(shown)).toEqual({ top: 64, paddingHorizontal: 42 });
    expect(topBannersPlacement({ ...shown, toolbarVisible: false }).top).toBe(32);
  });
});
