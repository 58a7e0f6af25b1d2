// Takes a call from the network to the route that answers it, and its answer back.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { asObject, type JsonObject, parseJson } from '../../src/common/json.ts';
import type { Calls, Received } from '../web/Calls.ts';
import { findRoute, Refusal, type Route } from '../web/Router.ts';

const LARGEST_BODY = 2 * 1024 * 1024;

type Answer = { status: number; body: string; headers: Record<string, string> };

async function readBody(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > LARGEST_BODY) throw new Error('The call is too large.');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString();
}

function jsonAnswer(status: number, value: unknown, headers: Record<string, string> = {}): Answer {
  const body = value === undefined ? '' : JSON.stringify(value);
  return { status, body, headers: { 'Content-Type': 'application/json', ...headers } };
}

async function ask(
  routes: Route[],
  { method, path, headers, query, body }: Received,
): Promise<Answer> {
  try {
    const found = findRoute(routes, method, path);
    if (!found) throw new Refusal(404, `The service knows no ${method} ${path}.`);
    const token = headers.authorization?.replace(/^Bearer /, '') ?? '';
    const value = await found.route.answer({ query, body, token, part: found.part });
    return value === undefined ? jsonAnswer(204, undefined) : jsonAnswer(200, value);
  } catch (error) {
    if (error instanceof Refusal) return jsonAnswer(error.status, error.body, error.headers);
    console.error(`${method} ${path} failed:`, error);
    return jsonAnswer(500, { message: 'The service itself failed.' });
  }
}

export async function answerCall(
  routes: Route[],
  calls: Calls,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<void> {
  const received: Received = {
    method: request.method ?? 'GET',
    path: url.pathname.slice('/api'.length),
    query: Object.fromEntries(url.searchParams),
    headers: request.headers,
    body: bodyOf(await readBody(request)),
    status: null,
  };
  calls.note(received);
  const answer = await ask(routes, received);
  received.status = answer.status;
  response.writeHead(answer.status, { 'Cache-Control': 'no-store', ...answer.headers });
  response.end(answer.body);
}

function bodyOf(text: string): JsonObject {
  return asObject(parseJson(text)) ?? {};
}
