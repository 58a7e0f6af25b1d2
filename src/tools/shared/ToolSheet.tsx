// The frame of every tool: a sheet with its title and buttons, which says so while the session is
// down and takes the whole height where room is short.
import { type ReactNode, useState } from 'react';
import { type DimensionValue, useWindowDimensions } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import type { IconName } from '#/ui/Icon';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { Notice } from './Notice';

/** What the session gives to every tool that works on the remote device. */
export type ToolProps = {
  visible: boolean;
  onClose: () => void;
  client: BorrowedClient | null;
  isConnected: boolean;
};

/** A phone on its side. */
const LOW_WINDOW = 480;

type Shape = { height: DimensionValue; sideInset?: number };

type ToolSheetProps = Pick<ToolProps, 'visible' | 'onClose'> & {
  title: TextKey;
  icon: IconName;
  /** Left out by a tool that needs no connection. */
  isConnected?: boolean;
  offlineText?: TextKey;
  actions?: ReactNode;
  height?: DimensionValue;
  /** For a tool that decides about its size by itself. */
  shape?: (window: { width: number; height: number; keyboardOpen: boolean }) => Shape;
  diagName?: string;
  children: ReactNode;
};

export function ToolSheet({
  title,
  isConnected = true,
  offlineText = 'session.disconnected',
  height = '85%',
  shape,
  children,
  ...sheet
}: ToolSheetProps) {
  const t = useTexts();
  const window = useWindowDimensions();
  const [keyboardOpen, setKeyboardOpen] = useState(false);
  // A sheet that is hidden doesn't hear the keyboard go.
  if (keyboardOpen && !sheet.visible) setKeyboardOpen(false);
  const isCramped = keyboardOpen || window.height < LOW_WINDOW;
  const tall = window.width > window.height ? '100%' : '94%';
  return (
    <BottomSheet
      {...sheet}
      {...(shape?.({ ...window, keyboardOpen }) ?? { height: isCramped ? tall : height })}
      title={t(title)}
      closeLabel={t('common.close')}
      onKeyboardOpenChange={setKeyboardOpen}
    >
      {!isConnected && <Notice tone="warning" icon="cloud-offline-outline" text={t(offlineText)} />}
      {children}
    </BottomSheet>
  );
}
