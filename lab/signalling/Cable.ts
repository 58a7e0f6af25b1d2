// A wire under the peer connections, so that a test can pull it. Every address that an end announces
// is replaced by a stand-in, and packets go from stand-in to stand-in or, during a cut, nowhere.
import { createSocket, type Socket } from 'node:dgram';
import { once } from 'node:events';
import { isIPv4 } from 'node:net';
import { networkInterfaces } from 'node:os';
import { asObject, asText } from '../../src/common/json.ts';

const HERE = '127.0.0.1';
const BUFFER_BYTES = 4 * 1024 * 1024;
const CANDIDATE = /^(candidate:\S+ \d+ udp \d+) (\S+) (\d+) (typ host.*)$/i;

type End = { device: string; address: string; port: number; standIn: Socket };

/** A browser hides its address behind a name; it is this machine's all the same. */
function ownAddress(): string {
  const all = Object.values(networkInterfaces()).flat();
  return all.find((own) => own?.family === 'IPv4' && !own.internal)?.address ?? HERE;
}

export class Cable {
  /** By port: all ends are on this machine. */
  readonly #ends = new Map<number, Promise<End>>();
  readonly #ready = new Map<number, End>();
  readonly #cut = new Set<{ device: string }>();

  /** What a device said, without any way around the cable; null when nothing is left of it. */
  async reroute(device: string, payload: unknown): Promise<unknown> {
    const fields = asObject(payload);
    const sdp = asText(fields?.sdp);
    if (sdp !== undefined) return { ...fields, sdp: sdp.replace(/^a=candidate:.*\r?\n/gm, '') };
    const candidate = asObject(fields?.candidate);
    if (!candidate) return payload;
    const [, before, name = '', port, after] =
      CANDIDATE.exec(asText(candidate.candidate) ?? '') ?? [];
    const address = name.endsWith('.local') ? ownAddress() : name;
    if (!isIPv4(address)) return null;
    const end = this.#ends.get(Number(port)) ?? this.#standInFor(device, address, Number(port));
    this.#ends.set(Number(port), end);
    // A port that has been given up may come back as somebody else's.
    const { standIn } = Object.assign(await end, { device, address });
    const line = `${before} ${HERE} ${standIn.address().port} ${after}`;
    return { ...fields, candidate: { ...candidate, candidate: line } };
  }

  /** Loses every packet from and to a device; gives the function that ends it. */
  cut(device: string): () => void {
    const cut = { device };
    this.#cut.add(cut);
    return () => this.#cut.delete(cut);
  }

  async close(): Promise<void> {
    const ends = await Promise.all(this.#ends.values());
    this.#ends.clear();
    this.#ready.clear();
    for (const { standIn } of ends) standIn.close();
  }

  async #standInFor(device: string, address: string, port: number): Promise<End> {
    const standIn = createSocket({ type: 'udp4', recvBufferSize: BUFFER_BYTES });
    const to: End = { device, address, port, standIn };
    standIn.on('message', (packet, sender) => {
      const from = this.#ready.get(sender.port);
      if (!from) return;
      for (const { device } of this.#cut)
        if (device === from.device || device === to.device) return;
      // A packet that can't be sent is lost like any other.
      from.standIn.send(packet, to.port, to.address, () => {});
    });
    await once(standIn.bind(0, HERE), 'listening');
    this.#ready.set(port, to);
    return to;
  }
}
