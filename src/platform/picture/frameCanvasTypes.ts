import type { Ref } from 'react';
import type { ZoomSource } from './zoom';

export type FrameCanvasHandle = {
  /** Draws one encoded image in place of the last; false when it can't be read, or is too large to. */
  draw: (image: Uint8Array<ArrayBuffer>) => Promise<boolean>;
};

export type FrameCanvasProps = {
  ref: Ref<FrameCanvasHandle>;
  fit: 'contain' | 'cover';
  zoom: ZoomSource;
};
