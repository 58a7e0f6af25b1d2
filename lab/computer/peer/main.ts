// The process of one peer connection. It is started by Peer and speaks only with it.
import { Connection } from './Connection.ts';
import type { ToPeer } from './peerMessages.ts';

/** Long enough for the viewer to hear that the connection was closed. */
const FAREWELL_MS = 500;

// The library may hang or fall in an orderly exit, and has nothing to save.
const vanish = () => process.kill(process.pid, 'SIGKILL');

const connection = new Connection((message) => process.send?.(message, () => {}));

process.on('message', (order: ToPeer) => {
  switch (order.name) {
    case 'offer':
      connection.take(order.sdp, order.withTrack);
      break;
    case 'candidate':
      connection.addCandidate(order.candidate);
      break;
    case 'send':
      connection.send(order.label, order.message);
      break;
    case 'picture':
      connection.show(order.picture);
      break;
    case 'closeChannel':
      connection.closeChannel(order.label);
      break;
    case 'close':
      setTimeout(vanish, FAREWELL_MS);
      connection.close();
      break;
  }
});
process.on('disconnect', vanish);
// The computer may have been switched off while this process still started.
if (!process.connected) vanish();
