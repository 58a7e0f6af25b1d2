// Where two devices that can't reach each other would meet, and what opens that relay for an hour.
import { createHmac } from 'node:crypto';
import { type Route, route } from '../web/Router.ts';
import { HOUR } from './Clock.ts';
import { callersOf } from './identify.ts';
import { makeSecret } from './secrets.ts';
import type { World } from './World.ts';

// Nothing relays here: on one machine both ends always reach each other directly.
const RELAY_URL = 'turn:127.0.0.1:3478';
const RELAY_KEY = makeSecret();

/** The usual form of such credentials: the relay can check them without asking the service. */
export function relayFor(world: World, name: string) {
  const username = `${Math.floor((world.clock.now() + HOUR) / 1000)}:${name}`;
  const credential = createHmac('sha1', RELAY_KEY).update(username).digest('base64');
  return { urls: [RELAY_URL], username, credential };
}

export function turnRoutes(world: World): Route[] {
  const { participant } = callersOf(world);
  return [route('POST', '/turn/config', participant, (_, name) => relayFor(world, name))];
}
