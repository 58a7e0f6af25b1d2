// A fault of what it holds, while that is drawn, ends only that. Its owner puts something else in its place.
import { Component, type ReactNode } from 'react';

type FaultBarrierProps = { onFault: () => void; children: ReactNode };

export class FaultBarrier extends Component<FaultBarrierProps, { isBroken: boolean }> {
  override state = { isBroken: false };

  static getDerivedStateFromError() {
    return { isBroken: true };
  }

  override componentDidCatch(error: unknown): void {
    console.warn('[App] a screen has failed:', error);
    this.props.onFault();
  }

  override render(): ReactNode {
    return this.state.isBroken ? null : this.props.children;
  }
}
