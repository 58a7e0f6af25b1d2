// Watches the size of the phone's screen, which is the frame of every point that a viewer sends. An
// app in the background isn't told that the phone was turned, so it also looks at every heartbeat.
import { Dimensions, PixelRatio } from 'react-native';
import { Epoch } from '#/common/Epoch';
import { RemoteControl, type ScreenSize } from '#/platform/input/RemoteControl';

type ScreenSizeWatcher = { heartbeat(): void; stop(): void };

function sizeByLayout(): ScreenSize {
  const { width, height } = Dimensions.get('screen');
  const ratio = PixelRatio.get();
  return { width: Math.round(width * ratio), height: Math.round(height * ratio) };
}

/** Publishes the size in pixels, at first and at every change. */
export function startScreenSizeWatcher(
  publish: (width: number, height: number) => void,
): ScreenSizeWatcher {
  const watch = new Epoch();
  const isWatching = watch.begin();
  let published: ScreenSize | null = null;

  async function look(): Promise<void> {
    const size = (await RemoteControl.getScreenSize()) ?? sizeByLayout();
    if (!isWatching()) return;
    if (size.width === published?.width && size.height === published.height) return;
    published = size;
    publish(size.width, size.height);
  }

  const subscription = Dimensions.addEventListener('change', look);
  void look();
  return {
    heartbeat: look,
    stop() {
      watch.end();
      subscription.remove();
    },
  };
}
