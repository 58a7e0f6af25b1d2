// How a computer of the lab behaves. Every choice can be made at the start and changed later.
export interface ComputerOptions {
  /** What the person in front of the computer says to a viewer who asks. */
  consent: 'accept' | 'refuse' | 'wait';
  /** Viewers come in without anybody being asked. */
  autoAccept: boolean;
}

export const USUAL: ComputerOptions = {
  consent: 'accept',
  autoAccept: true,
};

/** Where the computer is found and as whom it answers. */
export interface ComputerAddress {
  /** The address of the signalling server, as "http://127.0.0.1:8080". */
  signalling: string;
  clientId: string;
  token: string;
}
