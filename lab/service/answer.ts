// Takes a call from the network to the route that answers it, and its answer back.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { asObject, type JsonObject, parseJson } from '../../src/common/json.ts';
import type { ChosenAnswer, Hands, Received } from '../web/Hands.ts';
import { findRoute, Refusal, type Route } from '../web/Router.ts';
import type { Wording } from './Wording.ts';

/**
 * In bytes: 2,097,152. A body of exactly this size still passes.
 */
const LARGEST_BODY = 2 * 1024 * 1024;

/**
 * The body is finished text here, and an empty text stands for an answer without content.
 */
type Answer = { status: number; body: string; headers: Record<string, string> };

export type Service = { routes: Route[]; hands: Hands; wording: Wording };

const JSON_TYPE = { 'Content-Type': 'application/json' };

/**
 * The size is checked before a chunk is kept, so no more than the limit is ever collected. The
 * error arises outside `ask`, so it becomes no 500 answer but rejects `answerCall`.
 */
async function readBody(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > LARGEST_BODY) throw new Error('The call is too large.');
    chunks.push(chunk);
  }
  // The chunks are joined before decoding, since a character of several bytes may be split between
  // two of them.
  return Buffer.concat(chunks).toString();
}

/**
 * Bypasses `Wording`, so the value goes out exactly as given. `undefined` gives an empty body,
 * while null gives the text "null".
 */
function jsonAnswer(status: number, value: unknown, headers: Record<string, string> = {}): Answer {
  const body = value === undefined ? '' : JSON.stringify(value);
  return { status, body, headers: { ...JSON_TYPE, ...headers } };
}

/**
 * Turns what the route returns or throws into an answer. A `Refusal` is an expected outcome and
 * keeps its own status and headers; any other error is logged and answered with a plain 500.
 */
async function ask(
  { routes, wording }: Service,
  { method, path, headers, query, body }: Received,
): Promise<Answer> {
  try {
    const found = findRoute(routes, method, path);
    if (!found) throw new Refusal(404, `The service knows no ${method} ${path}.`);
    // "Bearer abc" becomes "abc", and a missing header becomes an empty text, so routes get a
    // string in either case.
    const token = headers.authorization?.replace(/^Bearer /, '') ?? '';
    // The `await` inside the `try` matters: without it, a route that fails asynchronously would
    // slip past the `catch`.
    const value = await found.route.answer({ query, body, token, part: found.part });
    return { ...wording.success(method, value), headers: JSON_TYPE };
  } catch (error) {
    if (error instanceof Refusal) {
      return { ...wording.refusal(error), headers: { ...JSON_TYPE, ...error.headers } };
    }
    console.error(`${method} ${path} failed:`, error);
    return jsonAnswer(500, { message: 'The service itself failed.' });
  }
}

/** The answer that a test chose; null when it leaves the answer to the service. */
function chosenAnswer({ status, json, text, headers }: ChosenAnswer): Answer | null {
  // Text wins over `json` and gets no JSON content type. It is compared with `undefined`, so an
  // empty text counts as a choice too.
  if (text !== undefined) return { status: status ?? 200, body: text, headers: headers ?? {} };
  // A choice of only `delay` or `drop` ends here, and the service still works out the answer
  // itself.
  if (status === undefined && json === undefined && headers === undefined) return null;
  return jsonAnswer(status ?? 200, json, headers);
}

export async function answerCall(
  service: Service,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<void> {
  const { hands, wording } = service;
  const received: Received = {
    method: request.method ?? 'GET',
    path: wording.path(url.pathname.slice('/api'.length)),
    query: Object.fromEntries(url.searchParams),
    headers: request.headers,
    body: wording.body(bodyOf(await readBody(request))),
    at: Date.now(),
    status: null,
  };
  // `hands` gets the same object whose `status` is filled in below. The status stays null if the
  // connection is broken instead.
  const chosen = hands.take(received);
  // Dropped before any route runs, so the call changes nothing in the service.
  if (chosen.drop === 'request') {
    breakLine(request);
    return;
  }
  // The route does its work before the delay, so its changes are in place while the caller still
  // waits.
  const answer = chosenAnswer(chosen) ?? (await ask(service, received));
  const delay = chosen.delay ?? wording.delayOf(received.path);
  // A number is a time in milliseconds; anything else is awaited as it is, which lets a test hold
  // the answer until its promise settles. A chosen delay of 0 also overrides the usual one.
  await (typeof delay === 'number' ? wait(delay) : delay);
  // Here the route has already run: its changes stay, though the caller never learns the outcome.
  if (chosen.drop === 'answer') {
    breakLine(request);
    return;
  }
  received.status = answer.status;
  response.writeHead(answer.status, { 'Cache-Control': 'no-store', ...answer.headers });
  response.end(answer.body);
}

/** Ends the connection without an answer. A browser quietly repeats a call on a connection that ends
 * in silence, but not once a byte has come back. */
function breakLine({ socket }: IncomingMessage): void {
  socket.end('-');
}

/**
 * Falls back to an empty object, so routes can read fields of `call.body` without checking that
 * there is a body.
 */
function bodyOf(text: string): JsonObject {
  return asObject(parseJson(text)) ?? {};
}
