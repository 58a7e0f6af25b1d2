// The few pages of the maker's web site to which the app and its e-mails lead.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { endLogins } from '../service/logins.ts';
import { hashPassword, isStrongPassword } from '../service/secrets.ts';
import type { World } from '../service/World.ts';
import { mailPage } from './mailPage.ts';
import { page, plain } from './page.ts';

const USED_UP = '<article><p>This link was used or has expired. Ask for a new one.</p></article>';
const TO_APP = '<a class="button" href="/">Open Tresolva</a>';
const LAB_TEXT = 'This is a lab: nothing that you enter here leaves this machine.';

type Page = (world: World, query: URLSearchParams, form: URLSearchParams | null) => unknown;

const PAGES: Record<string, Page> = {
  '/mail': mailPage,

  '/verify-email': (world, query) => {
    const ticket = world.tickets.use(query.get('token') ?? '', 'verify-email');
    const account = world.accounts.find(({ id }) => id === ticket?.accountId);
    const holder = ticket && world.accountOf(ticket.email);
    if (!ticket || !account || (holder && holder !== account)) return page('Your address', USED_UP);
    account.email = ticket.email;
    account.emailVerified = true;
    const text = `${plain(ticket.email)} is confirmed as the address of your account.`;
    return page('Your address', `<article><p>${text}</p>${TO_APP}</article>`);
  },

  '/reset-password': async (world, query, form) => {
    const title = 'Choose a password';
    const token = query.get('token') ?? '';
    if (!world.tickets.look(token, 'reset-password')) return page(title, USED_UP);
    const password = form?.get('password') ?? '';
    if (!isStrongPassword(password)) {
      return page(
        title,
        `<form method="post">
          <label>New password<input name="password" type="password" autocomplete="new-password" autofocus></label>
          <p>At least 10 characters, with a capital, a small letter, a digit and another character.</p>
          <button>Save</button>
        </form>`,
      );
    }
    const passwordHash = await hashPassword(password);
    const ticket = world.tickets.use(token, 'reset-password');
    const account = world.accounts.find(({ id }) => id === ticket?.accountId);
    if (!account) return page(title, USED_UP);
    account.passwordHash = passwordHash;
    endLogins(world, ({ accountId }) => accountId === account.id);
    return page(title, `<article><p>Sign in with your new password now.</p>${TO_APP}</article>`);
  },

  '/terms': () => page('Terms of use', `<article><p>${LAB_TEXT}</p></article>`),
  '/privacy': () => page('Privacy', `<article><p>${LAB_TEXT}</p></article>`),
  '/download': () =>
    page('Download', '<article><p>Run “npm start” again to get the latest build.</p></article>'),
};

async function readForm(request: IncomingMessage): Promise<URLSearchParams | null> {
  if (request.method !== 'POST') return null;
  let text = '';
  for await (const chunk of request) text += chunk;
  return new URLSearchParams(text);
}

/** Answers with the page of that address; false when there is none. */
export async function sendSitePage(
  world: World,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<boolean> {
  const make = PAGES[url.pathname.replace(/\/+$/, '')];
  if (!make) return false;
  const html = await make(world, url.searchParams, await readForm(request));
  response.writeHead(200, {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
  });
  response.end(html);
  return true;
}
