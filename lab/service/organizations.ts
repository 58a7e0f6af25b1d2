// The organisations that accounts belong to, and how they want to be seen.
import { asText } from '../../src/common/json.ts';
import { anyone, type Call, Refusal, type Route, route } from '../web/Router.ts';
import { callersOf } from './identify.ts';
import type { Account, Organization, Role } from './records.ts';
import type { World } from './World.ts';

const LOGO = /^data:image\/(png|jpeg|webp);base64,/;
const LARGEST_LOGO = 256 * 1024;
const COLOUR = /^#[0-9a-f]{6}$/i;

/** The organisation that a call names, for members in one of these roles. */
export function organizationFor(
  world: World,
  account: Account,
  organizationId: string,
  roles: Role[],
): Organization {
  const organization = world.organizations.find(({ id }) => id === organizationId);
  const member = organization?.members.find(({ accountId }) => accountId === account.id);
  if (!organization || !member || !roles.includes(member.role)) {
    throw new Refusal(403, 'Your role in this organisation does not allow it.');
  }
  if (organization.requiresSecondFactor && !account.secondFactor) {
    const code = 'SECOND_FACTOR_REQUIRED';
    throw new Refusal(403, 'This organisation asks for a second factor.', { code });
  }
  return organization;
}

/** What an organisation shares is in the hands of its owner and administrators. */
export function needSharingRight(
  world: World,
  account: Account,
  organizationId: string | null,
): void {
  if (organizationId) organizationFor(world, account, organizationId, ['owner', 'admin']);
}

/** The organisation in whose colours an account shows itself to others. */
export function brandedOrganization(world: World, accountId: string): string | null {
  const branded = world.organizations.find(
    ({ branding, members }) =>
      Object.values(branding).some(Boolean) &&
      members.some((member) => member.accountId === accountId),
  );
  return branded?.id ?? null;
}

export function organizationRoutes(world: World): Route[] {
  const { user } = callersOf(world);

  const editable = (call: Call, account: Account) =>
    organizationFor(world, account, call.part('id'), ['owner', 'admin']);

  return [
    route('GET', '/organizations', user, (_, { account }) =>
      world.organizations.flatMap(({ id, name, members, branding }) => {
        const role = members.find(({ accountId }) => accountId === account.id)?.role;
        if (!role) return [];
        const organization = {
          id,
          name,
          hasBrandingLogo: branding.logo !== null,
          brandingColorPrimary: branding.colorPrimary,
          brandingColorSecondary: branding.colorSecondary,
        };
        return [{ role, organization }];
      }),
    ),

    // Open to everybody: a phone shows it to whoever is asked to let a technician in.
    route('GET', '/organizations/:id/branding-public', anyone, (call) => {
      const organization = world.organizations.find(({ id }) => id === call.part('id'));
      if (!organization) throw new Refusal(404, 'There is no such organisation.');
      return { name: organization.name, ...organization.branding };
    }),

    // Replaces all of it: what the call leaves out is gone.
    route('PUT', '/organizations/:id/branding', user, (call, { account }) => {
      const organization = editable(call, account);
      const logo = asText(call.body.logo) ?? null;
      const colorPrimary = asText(call.body.colorPrimary) ?? null;
      const colorSecondary = asText(call.body.colorSecondary) ?? null;
      const picture = Buffer.from(logo?.replace(LOGO, '') ?? '', 'base64');
      const isLogo = !logo || (LOGO.test(logo) && picture.length <= LARGEST_LOGO);
      const areColours = [colorPrimary, colorSecondary].every((text) => !text || COLOUR.test(text));
      if (!isLogo || !areColours) throw new Refusal(400, 'This logo or colour cannot be used.');
      organization.branding = { logo, colorPrimary, colorSecondary };
      return { name: organization.name, ...organization.branding };
    }),

    route('DELETE', '/organizations/:id/branding', user, (call, { account }) => {
      editable(call, account).branding = { logo: null, colorPrimary: null, colorSecondary: null };
    }),
  ];
}
