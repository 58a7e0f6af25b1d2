// Which call of the service is answered by what. A route names who may call it; its answer is a
// value (sent as JSON), nothing (204), or a thrown `Refusal`.
import { asText, type JsonObject } from '../../src/common/json.ts';

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export type Call = {
  query: Record<string, string>;
  body: JsonObject;
  /** The bearer token that came with the call, unchecked. */
  token: string;
  /** A part of the path that the route names by ":name". */
  part: (name: string) => string;
};

export type Route = {
  method: Method;
  pattern: string[];
  answer: (call: Call) => unknown;
};

export class Refusal extends Error {
  readonly status: number;
  readonly body: JsonObject;
  readonly headers: Record<string, string>;

  constructor(
    status: number,
    message: string,
    more: JsonObject = {},
    headers: Record<string, string> = {},
  ) {
    super(message);
    this.status = status;
    this.body = { message, ...more };
    this.headers = headers;
  }
}

export function route<Caller>(
  method: Method,
  path: string,
  caller: (call: Call) => Caller,
  answer: (call: Call, caller: Caller) => unknown,
): Route {
  return { method, pattern: path.split('/'), answer: (call) => answer(call, caller(call)) };
}

export const anyone = (): void => undefined;

/** The route of a call, with the parts of the path that it names. */
export function findRoute(
  routes: Route[],
  method: string,
  path: string,
): { route: Route; part: Call['part'] } | null {
  const segments = path.split('/');
  for (const candidate of routes) {
    const { pattern } = candidate;
    if (candidate.method !== method || pattern.length !== segments.length) continue;
    const fits = pattern.every((name, at) => name.startsWith(':') || name === segments[at]);
    if (!fits) continue;
    const part = (name: string) => decodeURIComponent(segments[pattern.indexOf(`:${name}`)] ?? '');
    return { route: candidate, part };
  }
  return null;
}

/** A text that the call's body must hold. */
export function needText(call: Call, name: string): string {
  const text = asText(call.body[name]);
  if (!text) throw new Refusal(400, `"${name}" is missing.`);
  return text;
}

/** A text that the body may hold: trimmed, cut to a sane length, null when there is nothing in it. */
export function mayText(call: Call, name: string, longest = 255): string | null {
  return asText(call.body[name])?.trim().slice(0, longest) || null;
}
