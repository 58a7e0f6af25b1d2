// Reads and rewrites the offers that this app sends.

const PROTECTION_CODECS = ['rtx', 'red', 'ulpfec', 'flexfec'];

/** The lines of an SDP, each with whether it stands in a video section. */
function videoLines(sdp: string): { line: string; inVideo: boolean }[] {
  let inVideo = false;
  return sdp.split(/\r?\n/).map((line) => {
    if (line.startsWith('m=')) inVideo = line.startsWith('m=video');
    return { line, inVideo };
  });
}

/** The names of the video codecs that an SDP offers, in its order. */
export function extractOfferedVideoCodecs(sdp: string | null | undefined): string[] {
  return videoLines(sdp ?? '')
    .filter(({ line, inVideo }) => inVideo && line.startsWith('a=rtpmap:'))
    .map(({ line }) => line.split(' ')[1]?.split('/')[0] ?? '')
    .filter((name) => {
      const lower = name.toLowerCase();
      return name !== '' && !PROTECTION_CODECS.some((codec) => lower.includes(codec));
    });
}

/** Puts a codec's payload types first in every video section, so that the other end picks it. */
export function preferCodecInSdp(sdp: string, codec: string): string {
  const lines = videoLines(sdp);
  const preferred = new Set<string>();
  for (const { line, inVideo } of lines) {
    const [, type, name] = (inVideo && /^a=rtpmap:(\d+)\s+([^/]+)\//.exec(line)) || [];
    if (type && name?.toLowerCase() === codec.toLowerCase()) preferred.add(type);
  }
  if (preferred.size === 0) return sdp;
  return lines
    .map(({ line }) => {
      if (!line.startsWith('m=video')) return line;
      const fields = line.split(' ');
      const types = fields.slice(3);
      return [
        ...fields.slice(0, 3),
        ...types.filter((type) => preferred.has(type)),
        ...types.filter((type) => !preferred.has(type)),
      ].join(' ');
    })
    .join('\r\n');
}

/** An offer without its candidates, which makes it short enough to be kept by the server. */
export function offreSansCandidats(sdp: string): string {
  return sdp
    .split(/(?<=\n)/)
    .filter((line) => !line.startsWith('a=candidate:') && !line.startsWith('a=end-of-candidates'))
    .join('');
}
