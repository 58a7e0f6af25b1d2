// The client of the session that a page shows, for what no screen reaches yet and for measures.
import type { JSHandle, Page } from '@playwright/test';

/** The part of it that is used here. */
type SessionClient = {
  openTerminal: (cols: number, rows: number) => void;
  writeTerminal: (base64: string) => void;
  onTerminalData: ((callback: (base64: string) => void) => void) & {
    tell: (base64: string) => void;
  };
  requestDisplays: () => void;
  onDisplays: (callback: () => void) => void;
  getFileTransfer(): { cancel(): void } | null;
  onFileTransferProgress: (
    listener: (line: { status: string; error?: string; bytesTransferred: number }) => void,
  ) => () => void;
};

type Fiber = { return?: Fiber; memoizedProps?: { value?: { client?: SessionClient } } };

/** The session's screen shares its client through a context, which React notes above each element. */
export function sessionClient(page: Page): Promise<JSHandle<SessionClient>> {
  return page.evaluateHandle(() => {
    const element = Object.entries(document.querySelector('canvas') ?? {});
    let fiber: Fiber | undefined = element.find(([key]) => key.startsWith('__reactFiber'))?.[1];
    while (fiber) {
      const client = fiber.memoizedProps?.value?.client;
      if (client) return client;
      fiber = fiber.return;
    }
    throw new Error('This page shows no session.');
  });
}
