// What the viewer and others draw over the remote picture, and the tools to draw with.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { TouchArea } from '#/platform/input/TouchArea';
import { DrawingCanvas } from '#/platform/picture/DrawingCanvas';
import { useSettings } from '#/settings/SettingsProvider';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import { AnnotationTools } from './AnnotationTools';
import { DrawingBoard } from './DrawingBoard';
import { ANNOTATION_COLORS, type AnnotationTool } from './DrawingPen';

export function AnnotationOverlay() {
  const { client, viewerId, toolsOnly } = useSession();
  if (!client || !viewerId || toolsOnly) return null;
  return <SharedDrawings client={client} viewerId={viewerId} />;
}

type SharedDrawingsProps = { client: BorrowedClient; viewerId: string };

function SharedDrawings({ client, viewerId }: SharedDrawingsProps) {
  const { status, hidOpen, viewport, panels } = useSession();
  const { videoFit } = useSettings().settings;
  const [board] = useState(
    () =>
      new DrawingBoard({ viewerId, viewport, send: (drawing) => client.sendAnnotation(drawing) }),
  );
  const [pen, setPen] = useState<{ tool: AnnotationTool; color: string }>({
    tool: 'arrow',
    color: ANNOTATION_COLORS[0],
  });
  const { displays, activeDisplayId, platform, cameraSource } = useHostFacts();
  const display = displays.length > 0 ? activeDisplayId : null;
  // A phone's screen is one, and what its camera sees another.
  const shown = platform === 'android' ? Number(cameraSource) : display;
  const frame = useSyncExternalStore(viewport.frame.subscribe, viewport.frame.get);
  const isEmpty = useSyncExternalStore(board.isEmpty.subscribe, board.isEmpty.get);
  const isConnected = status === 'connected';
  const isDrawing = isConnected && frame !== null && panels.isOpen('annotate');

  useEffect(() => client.onAnnotation.listen(board.apply), [client, board]);
  useEffect(() => board.showDisplay(shown), [board, shown]);
  useEffect(() => {
    if (!hidOpen) return;
    // The host tells the next connection what still stands.
    return () => board.reset();
  }, [board, hidOpen]);
  useEffect(() => {
    if (!isDrawing) return;
    return () => board.touch([]);
  }, [board, isDrawing]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them moves the picture
  useEffect(() => board.redraw(), [board, frame, videoFit]);

  const choose = (choice: Partial<typeof pen>) => {
    const next = { ...pen, ...choice };
    board.choose(next.tool, next.color);
    setPen(next);
  };
  return (
    <View pointerEvents="box-none" style={StyleSheet.absoluteFill} onLayout={board.redraw}>
      {isConnected && !isEmpty && <DrawingCanvas drawing={board} zoom={viewport.zoom} />}
      {isDrawing && (
        <>
          <DrawingSurface board={board} />
          <AnnotationTools
            {...pen}
            onTool={(tool) => choose({ tool })}
            onColor={(color) => choose({ color })}
            onClear={() => board.clear()}
            onExit={() => panels.toggle('annotate', false)}
          />
        </>
      )}
    </View>
  );
}

function DrawingSurface({ board }: { board: DrawingBoard }) {
  const t = useTexts();
  return (
    <TouchArea
      aria-label={t('annotations.toggle')}
      style={StyleSheet.absoluteFill}
      onFingers={board.touch}
      onTouchLost={() => board.touch([])}
    />
  );
}
