// What technicians do to remote computers: the leave to install, and the reports that are kept.
import { type Call, needText, Refusal, type Route, route } from '../web/Router.ts';
import { callersOf } from './identify.ts';
import type { Account, AuditReport } from './records.ts';
import type { World } from './World.ts';

export function auditRoutes(world: World): Route[] {
  const { user } = callersOf(world);

  // Makes the handler for one kind of report. `subject` names the field that the call must have;
  // `needText` is there only to refuse a call without it. The whole body is kept, with the account
  // and the time taken from the service and not from the call.
  const keep = (kind: AuditReport['kind'], subject: string) => {
    return (call: Call, { account }: { account: Account }) => {
      needText(call, subject);
      world.audit.push({ kind, accountId: account.id, at: world.clock.now(), said: call.body });
    };
  };

  return [
    route('POST', '/audit-logs/script-executed', user, keep('script', 'name')),
    route('POST', '/audit-logs/service-startup-changed', user, keep('startup', 'serviceName')),
    route('POST', '/app-install/result', user, keep('install', 'packageId')),

    route('POST', '/app-install/authorize', user, (call) => {
      needText(call, 'machineClientId');
      // Takes what follows the last backslash, so "C:\Setup\Free-Games.exe" gives
      // "Free-Games.exe". An ID without a backslash stays whole.
      const name = needText(call, 'packageId').split('\\').at(-1) ?? '';
      // The list must hold lower-case names, as only the name from the call is converted. Leave to
      // install is simply the absence of a refusal: the route then returns nothing.
      if (world.forbiddenInstallers.includes(name.toLowerCase())) {
        throw new Refusal(403, 'Your organisation does not allow this installer.');
      }
    }),
  ];
}
