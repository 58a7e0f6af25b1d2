// Which version of each edition is the latest, and which is the oldest that still works.
import { anyone, Refusal, type Route, route } from '../web/Router.ts';
import type { World } from './World.ts';

export function releaseRoutes(world: World): Route[] {
  return [
    route('GET', '/releases/latest', anyone, ({ query }) => {
      const release = world.releases.find(({ variant }) => variant === query.variant);
      if (query.platform !== 'mobile' || !release) throw new Refusal(404, 'No such edition.');
      return { platform: 'mobile', ...release, url: `${world.url}/download` };
    }),
  ];
}
