// The devices that take notifications. Delivering them is the push relay's business.
import { randomUUID } from 'node:crypto';
import { mayText, needText, type Route, route } from '../web/Router.ts';
import { callersOf } from './identify.ts';
import type { World } from './World.ts';

export function pushRoutes(world: World): Route[] {
  const { account: signedIn } = callersOf(world);

  return [
    route('POST', '/push/devices', signedIn, (call, { account, login }) => {
      const token = needText(call, 'token');
      const device = {
        id: world.pushDevices.find((known) => known.token === token)?.id ?? randomUUID(),
        accountId: account.id,
        loginId: login.id,
        token,
        machineClientId: mayText(call, 'machineClientId'),
      };
      world.pushDevices = world.pushDevices.filter((known) => known.token !== token);
      world.pushDevices.push(device);
      return { id: device.id };
    }),

    route('DELETE', '/push/devices/:id', signedIn, (call, { account }) => {
      world.pushDevices = world.pushDevices.filter(
        ({ id, accountId }) => id !== call.part('id') || accountId !== account.id,
      );
    }),
  ];
}
