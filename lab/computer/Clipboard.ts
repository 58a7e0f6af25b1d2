// The computer's clipboard. What is copied on the computer goes to the viewers; what a viewer sends
// only replaces the content.
export type CopyListener = (copied: { text: string } | { image: Uint8Array }) => void;

export class Clipboard {
  #text = '';
  readonly #onCopy: CopyListener;

  constructor(onCopy: CopyListener) {
    this.#onCopy = onCopy;
  }

  get text(): string {
    return this.#text;
  }

  receive(text: string): void {
    this.#text = text;
  }

  copyText(text: string): void {
    this.#text = text;
    this.#onCopy({ text });
  }

  /** The image is a PNG file. */
  copyImage(image: Uint8Array): void {
    this.#onCopy({ image });
  }
}
