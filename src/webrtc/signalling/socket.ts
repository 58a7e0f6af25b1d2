// The connection to the signalling server, as much of it as this app uses.
import { io } from 'socket.io-client';

export interface SignallingSocket {
  readonly connected: boolean;
  /** Whether it comes back by itself; the library gives up once the server has shown it the door. */
  readonly active: boolean;
  connect(): unknown;
  disconnect(): unknown;
  emit(event: string, ...payload: unknown[]): unknown;
  on(event: string, listener: (payload: unknown) => void): unknown;
  onAny(listener: (event: string, payload: unknown) => void): unknown;
}

/** What the socket shows the server; asked again at every attempt to connect. */
export type SocketAuth = (give: (data: { token?: string }) => void) => void;

export function openSignallingSocket(address: string, auth: SocketAuth): SignallingSocket {
  return io(`${address}/signaling`, { transports: ['websocket'], auth });
}
