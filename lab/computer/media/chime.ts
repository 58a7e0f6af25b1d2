// A short, soft sound in the packets of the "audio" channel: 20 ms each of 16-bit little-endian
// samples, one channel, 48,000 a second.
const RATE = 48_000;
const PACKET_MS = 20;
const SAMPLES = (RATE * PACKET_MS) / 1000;
const NOTES = [523.25, 659.25, 783.99];
const LOUDNESS = 6000;

function packetAt(index: number): Uint8Array<ArrayBuffer> {
  const packet = new Uint8Array(SAMPLES * 2);
  const view = new DataView(packet.buffer);
  for (let sample = 0; sample < SAMPLES; sample += 1) {
    const time = (index * SAMPLES + sample) / RATE;
    const note = Math.floor(time * 4);
    const fade = Math.exp(-4 * (time * 4 - note));
    const tone = Math.sin(2 * Math.PI * (NOTES[note % NOTES.length] ?? 0) * time);
    view.setInt16(sample * 2, tone * fade * LOUDNESS, true);
  }
  return packet;
}

/** Sends the packets at the pace at which they are played. */
export function playChime(seconds: number, send: (packet: Uint8Array<ArrayBuffer>) => void): void {
  const began = performance.now();
  const total = (seconds * 1000) / PACKET_MS;
  let sent = 0;
  const timer = setInterval(() => {
    const due = Math.min(total, Math.ceil((performance.now() - began) / PACKET_MS));
    while (sent < due) {
      send(packetAt(sent));
      sent += 1;
    }
    if (sent >= total) clearInterval(timer);
  }, PACKET_MS);
}
