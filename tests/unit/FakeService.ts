// The service in unit tests. It answers the calls that a test lists, and holds every other one until
// the test answers it, so that answers can come late or in another order.
import { API_URL } from '#/build/endpoints';

type Answer = { status: number; body?: unknown; headers?: Record<string, string> } | 'unreachable';

export type HeldRequest = {
  /** As in "POST /auth/login". */
  call: string;
  bearer: string | null;
  body: unknown;
  signal: AbortSignal | null;
  answer: (answer: Answer) => void;
};

export const ok = (body?: unknown) => ({ status: 200, body });

/** A token as the service gives them; `head` tells apart two with the same claims. */
export const jwt = (claims: unknown, head = 'a') =>
  `${head}.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.x`;

/** A real one reads its body in real time, which a fake clock does not wait for. */
class ReadResponse extends Response {
  readonly #text: string;

  constructor(text: string, init: ResponseInit) {
    super(null, init);
    this.#text = text;
  }

  override async text(): Promise<string> {
    return this.#text;
  }

  override async json(): Promise<unknown> {
    return JSON.parse(this.#text);
  }
}

export class FakeService {
  readonly requests: HeldRequest[] = [];
  readonly #answers = new Map<string, Answer>();
  /** Hears of each call that waits for the test. */
  onHeld: (request: HeldRequest) => void = () => undefined;

  constructor() {
    global.fetch = (url, options) =>
      new Promise((resolve, reject) => {
        const headers = new Headers(options?.headers);
        const request: HeldRequest = {
          call: `${options?.method ?? 'GET'} ${String(url).replace(API_URL, '')}`,
          bearer: headers.get('Authorization')?.replace('Bearer ', '') ?? null,
          body: typeof options?.body === 'string' ? JSON.parse(options.body) : undefined,
          signal: options?.signal ?? null,
          answer: (answer) => {
            if (answer === 'unreachable') return reject(new TypeError('Network request failed'));
            const { status, body, headers } = answer;
            const text = typeof body === 'string' ? body : JSON.stringify(body);
            resolve(new ReadResponse(text ?? '', { status, headers }));
          },
        };
        options?.signal?.addEventListener('abort', () => reject(new Error('Aborted')));
        this.requests.push(request);
        const listed = this.#answers.get(request.call);
        if (listed) request.answer(listed);
        else this.onHeld(request);
      });
  }

  /** From now on, every such call gets this answer. */
  on(call: string, answer: Answer): void {
    this.#answers.set(call, answer);
  }

  /** From now on, every such call waits for the test again. */
  hold(call: string): void {
    this.#answers.delete(call);
  }

  get calls(): string[] {
    return this.requests.map(({ call }) => call);
  }

  /** The newest request of this call. */
  last(call: string): HeldRequest {
    const request = this.requests.findLast((one) => one.call === call);
    if (!request) throw new Error(`No ${call} among: ${this.calls.join(', ')}`);
    return request;
  }
}
