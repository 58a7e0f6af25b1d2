// The frame of every tool: a sheet with its title and buttons, which says so while the session is
// down or only watched, and takes the whole height where room is short.
import { createContext, type ReactNode, useContext, useState } from 'react';
import { type DimensionValue, useWindowDimensions } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import type { IconName } from '#/ui/Icon';
import { Notice, OfflineNotice } from '#/ui/Notice';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

/** What the session gives to every tool that works on the remote device. */
export type ToolProps = {
  visible: boolean;
  onClose: () => void;
  client: BorrowedClient | null;
  isConnected: boolean;
  /** Where the session stands, in its own words. */
  statusText: string;
};

/** A phone on its side. */
const LOW_WINDOW = 480;

/** A small phone, upright. */
const SMALL_WINDOW = 700;

const KeyboardOpen = createContext(false);

type Shape = { height: DimensionValue; sideInset?: number };

type ToolSheetProps = Pick<ToolProps, 'visible' | 'onClose'> & {
  title: TextKey;
  icon: IconName | undefined;
  /** Left out by a tool that needs no connection. */
  isConnected?: boolean;
  statusText?: string;
  /** For a tool that has more to say than that the session is down. */
  offlineText?: TextKey;
  /** Given by a tool that changes nothing on the remote device while the viewer only watches. */
  viewOnly?: boolean;
  actions?: ReactNode;
  tabs?: ReactNode;
  ignoresTapBeside?: boolean;
  height?: DimensionValue;
  /** For a tool that has its own margins and its own usual height. */
  shape?: (window: { width: number; height: number; keyboardOpen: boolean }) => Shape;
  diagName?: string;
  children: ReactNode;
};

export function ToolSheet({
  title,
  isConnected = true,
  statusText = '',
  offlineText,
  viewOnly = false,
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
  const isWide = window.width > window.height;
  const isCramped = keyboardOpen || (!shape && window.height < LOW_WINDOW);
  return (
    <BottomSheet
      {...sheet}
      {...(shape?.({ ...window, keyboardOpen }) ?? { height })}
      {...(isCramped && { height: isWide ? '100%' : '94%' })}
      title={t(title)}
      closeLabel={t('common.close')}
      onKeyboardOpenChange={setKeyboardOpen}
    >
      {!isConnected && <OfflineNotice text={offlineText ? t(offlineText) : statusText} />}
      {isConnected && viewOnly && (
        <Notice tone="plain" icon="eye" text={t('session.viewOnlyActive')} />
      )}
      <KeyboardOpen value={keyboardOpen}>{children}</KeyboardOpen>
    </BottomSheet>
  );
}

/** What steps aside while the keyboard leaves little room: in a small phone, or only in one on its side. */
export function UnlessCramped({
  sidewaysOnly,
  children,
}: {
  sidewaysOnly?: boolean;
  children: ReactNode;
}) {
  const { height } = useWindowDimensions();
  return useContext(KeyboardOpen) && height < (sidewaysOnly ? LOW_WINDOW : SMALL_WINDOW)
    ? null
    : children;
}
