import type { MediaStream } from '../webrtc/webrtc';

export type PictureSize = { w: number; h: number };

/** Where the whole picture lies on its parent, in points, and its own pixels. */
type PicturePlace = {
  frame: PictureSize;
  renderedW: number;
  renderedH: number;
  offsetX: number;
  offsetY: number;
};

export type StreamViewProps = {
  stream: MediaStream;
  fit: 'contain' | 'cover';
  /** Null while nobody knows the picture's size. */
  place: PicturePlace | null;
  /** The video's own size: with its first image, and whenever it changes. */
  onSize: (size: PictureSize) => void;
  /** Whether there is an image to see. */
  onShown: (isShown: boolean) => void;
};
