import { extractOfferedVideoCodecs, offreSansCandidats, preferCodecInSdp } from './sdp';

const OFFER = [
  'v=0',
  'm=audio 9 UDP/TLS/RTP/SAVPF 111',
  'a=rtpmap:111 AV1/48000',
  'm=video 9 UDP/TLS/RTP/SAVPF 96 97 45 46 47',
  'a=rtpmap:96 VP8/90000',
  'a=rtpmap:97 rtx/90000',
  'a=rtpmap:45 av1/90000',
  'a=rtpmap:46 flexfec-03/90000',
  'a=rtpmap:47 AV1/90000',
  'm=video 9 UDP/TLS/RTP/SAVPF 98 47 45',
  'm=application 9 UDP/DTLS/SCTP webrtc-datachannel',
  '',
];

test('only real video codecs are listed, with repeats', () => {
  expect(extractOfferedVideoCodecs(OFFER.join('\n'))).toEqual(['VP8', 'av1', 'AV1']);
  expect(extractOfferedVideoCodecs(null)).toEqual([]);
});

test('a preferred codec leads every video section, the rest keeps its order', () => {
  const expected = [...OFFER];
  expected[3] = 'm=video 9 UDP/TLS/RTP/SAVPF 45 47 96 97 46';
  expected[9] = 'm=video 9 UDP/TLS/RTP/SAVPF 47 45 98';
  expect(preferCodecInSdp(OFFER.join('\n'), 'AV1')).toBe(expected.join('\r\n'));
});

test('an offer without the preferred codec stays as it is, line endings included', () => {
  expect(preferCodecInSdp(OFFER.join('\n'), 'H264')).toBe(OFFER.join('\n'));
});

test('a stripped offer loses its candidates and nothing else', () => {
  const sdp = 'v=0\r\na=candidate:1 1 udp\r\na=mid:0\na=end-of-candidates\r\na=last';
  expect(offreSansCandidats(sdp)).toBe('v=0\r\na=mid:0\na=last');
});
