// Everything that the service can be asked, one file an area.
import type { Route } from '../web/Router.ts';
import { accountRoutes } from './account.ts';
import { assistantRoutes } from './assistant.ts';
import { auditRoutes } from './audit.ts';
import { authRoutes } from './auth.ts';
import { contactRoutes } from './contacts.ts';
import { guestRoutes } from './guests.ts';
import { historyRoutes } from './history.ts';
import { loginRoutes } from './logins.ts';
import { machineRoutes } from './machines.ts';
import { organizationRoutes } from './organizations.ts';
import { pushRoutes } from './push.ts';
import { releaseRoutes } from './releases.ts';
import { secondFactorRoutes } from './secondFactor.ts';
import { stationRoutes } from './stations.ts';
import { stepUpRoutes } from './stepUp.ts';
import { supportRoutes } from './support.ts';
import { turnRoutes } from './turn.ts';
import type { World } from './World.ts';

export function routesOf(world: World): Route[] {
  return [
    authRoutes,
    loginRoutes,
    accountRoutes,
    secondFactorRoutes,
    machineRoutes,
    stationRoutes,
    stepUpRoutes,
    guestRoutes,
    turnRoutes,
    organizationRoutes,
    assistantRoutes,
    auditRoutes,
    contactRoutes,
    historyRoutes,
    supportRoutes,
    pushRoutes,
    releaseRoutes,
  ].flatMap((area) => area(world));
}
