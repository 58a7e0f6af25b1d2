// The outside world of the app, in one process: the service, its web pages and the built app
// itself. Each test may start one of its own.
import { randomInt } from 'node:crypto';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Computers } from './Computers.ts';
import type { RunningComputer } from './computer/startComputer.ts';
import { Habits } from './Habits.ts';
import { answerCall } from './service/answer.ts';
import { identifyIn } from './service/identify.ts';
import type { Mailbox } from './service/Mailbox.ts';
import { setOnline } from './service/machines.ts';
import { brandedOrganization } from './service/organizations.ts';
import { routesOf } from './service/routes.ts';
import { SessionRecorder } from './service/SessionRecorder.ts';
import { COMPUTER_ID, seed } from './service/seed.ts';
import { Wording } from './service/Wording.ts';
import { World } from './service/World.ts';
import { attachSignalling, type Signalling } from './signalling.ts';
import { sendAppFile } from './web/appFiles.ts';
import { markDevice } from './web/devices.ts';
import { Hands } from './web/Hands.ts';
import { isOwnOrigin, nameAskedFor, OWN_NAMES } from './web/ownOrigin.ts';
import { sendSitePage } from './web/sitePages.ts';

export type Lab = {
  /** What this lab does its own way. */
  habits: Habits;
  /** Where the app is. */
  url: string;
  /** The app once more, as a phone with a storage and an ID of its own. */
  secondPhoneUrl: string;
  quickSupportUrl: string;
  /** What the service knows; tests may read and change it. */
  world: World;
  /** What reached the service, and what it answers next. */
  hands: Hands;
  /** The e-mails that it "sent". */
  mail: Mailbox;
  server: Server;
  /** Where viewers and hosts find each other. */
  signalling: Signalling;
  /** The computer that can be seen and controlled, when it was asked for. */
  computer: RunningComputer | null;
  /** The others that the service shows online. */
  computers: Computers;
  stop: () => Promise<void>;
};

type Settings = {
  /** 0 takes any free port. */
  port?: number;
  /** The folder of the app, built for a browser. */
  appFolder: string;
  /** Also starts a computer that can be seen and controlled, and lets the others answer. */
  computer?: boolean;
  /** Decides on its habits, unless LAB_SEED does. Any, when neither is given. */
  seed?: string;
  /** Its tools and its assistant are never very slow, and no answer is lost. */
  isSparing?: boolean;
};

const QUICK_SUPPORT_FOLDER = 'dist/quick-support/web';

type Answer = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export async function startLab({ port = 0, appFolder, ...also }: Settings): Promise<Lab> {
  // Whoever comes while the lab still opens is answered as soon as it has.
  const opened = Promise.withResolvers<Answer>();
  const server = createServer((request, response) => {
    opened.promise.then((answer) => answer(request, response)).catch(() => response.destroy());
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const urlOf = (name: string) => `http://${name}:${portOf(server)}`;
  const url = urlOf(OWN_NAMES.phone);
  const seedOfHabits = process.env.LAB_SEED ?? also.seed ?? String(randomInt(10_000));
  const habits = new Habits(seedOfHabits, also.isSparing);
  const world = new World(url, habits);
  await seed(world);
  const hands = new Hands();
  const identify = identifyIn(world);
  const computers = new Computers(world, habits);
  const service = { routes: routesOf(world), hands, wording: new Wording(habits) };

  const answer: Answer = async (request, response) => {
    if (!isOwnOrigin(request)) {
      response.writeHead(403).end();
      return;
    }
    world.tidy();
    const asked = new URL(request.url ?? '/', url);
    if (asked.pathname.startsWith('/api/')) await answerCall(service, request, response, asked);
    else if (!(await sendSitePage(world, request, response, asked))) {
      const isQuickSupport = nameAskedFor(request) === OWN_NAMES.quickSupport;
      markDevice(request, response);
      await sendAppFile(
        response,
        isQuickSupport ? QUICK_SUPPORT_FOLDER : appFolder,
        asked.pathname,
      );
    }
  };
  server.on('upgrade', (request, socket) => {
    if (!isOwnOrigin(request)) socket.destroy();
  });
  const recorder = new SessionRecorder(world);
  const signalling = attachSignalling(server, identify, {
    habits,
    witness: recorder,
    ownerOf: (clientId) => world.machineOf(clientId)?.ownerId ?? null,
    organisationOf: (accountId) => brandedOrganization(world, accountId),
    bringUp: also.computer ? (clientId) => computers.bringUp(clientId) : undefined,
  });
  signalling.onPresence((clientId, isOnline) => {
    recorder.notePresence(clientId, isOnline);
    const machine = world.machineOf(clientId);
    if (machine) setOnline(world, machine, isOnline);
  });
  world.signalling = signalling;
  opened.resolve(answer);

  const computer = also.computer ? await computers.get(COMPUTER_ID) : null;

  const stop = async () => {
    await computers.stop();
    server.closeAllConnections();
    await signalling.close();
  };
  return {
    habits,
    url,
    secondPhoneUrl: urlOf(OWN_NAMES.secondPhone),
    quickSupportUrl: urlOf(OWN_NAMES.quickSupport),
    world,
    hands,
    mail: world.mail,
    server,
    signalling,
    computer,
    computers,
    stop,
  };
}

function portOf(server: Server): number {
  const address: AddressInfo | string | null = server.address();
  return typeof address === 'object' && address !== null ? address.port : 0;
}
