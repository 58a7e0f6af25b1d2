// The lab's post: every e-mail that the service "sent", newest first, and the codes that the
// authenticator apps of its accounts would show.
import { usableCode } from '../service/oneTimeCodes.ts';
import type { World } from '../service/World.ts';
import { page, plain } from './page.ts';

// Looks for news without losing the reader's place.
const REFRESH = `<script>
setInterval(async () => {
  const reply = await fetch('/mail').catch(() => null);
  if (!reply?.ok) return;
  const news = new DOMParser().parseFromString(await reply.text(), 'text/html').querySelector('main');
  const shown = document.querySelector('main');
  if (news.innerHTML !== shown.innerHTML) shown.innerHTML = news.innerHTML;
}, 2000);
</script>`;

function codes(world: World): string {
  const rows = world.accounts.flatMap(({ email, secondFactor, offeredSecret }) => {
    const factor = secondFactor ?? (offeredSecret && { secret: offeredSecret, lastStep: 0 });
    if (!factor) return [];
    const code = usableCode(factor, world.clock.now());
    return `<p class="code"><b>${code}</b> <span>${plain(email)}</span></p>`;
  });
  return rows.length > 0 ? `<section><h2>Authenticator codes</h2>${rows.join('')}</section>` : '';
}

export function mailPage(world: World): string {
  const letters = world.mail.all.map(({ to, subject, text, link, action, at }) => {
    // Opened from where the reader is, whichever name this machine has for them.
    const target = link && plain(link.slice(world.url.length));
    return `<article>
      <header><span>${plain(to)}</span><time>${new Date(at).toTimeString().slice(0, 5)}</time></header>
      <h2>${plain(subject)}</h2>
      <p>${plain(text)}</p>
      ${target ? `<a class="button" href="${target}">${plain(action ?? 'Open')}</a>` : ''}
    </article>`;
  });
  return page('Mail', `${codes(world)}${letters.join('')}`, REFRESH);
}
