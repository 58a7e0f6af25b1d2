import type { Ref } from 'react';
import type { Binary } from '#/common/binary';
import type { ZoomSource } from './zoom';

export type FrameCanvasHandle = {
  /** Draws one encoded image in place of the last; false when it can't be read, or is too large to. */
  draw: (image: Binary) => Promise<boolean>;
};

export type FrameCanvasProps = {
  ref: Ref<FrameCanvasHandle>;
  fit: 'contain' | 'cover';
  zoom: ZoomSource;
};
