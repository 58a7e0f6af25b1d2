// `npm run bench`: how fast the app is, each figure beside a bare one of the same run. It judges
// nothing. Names given after `--` choose what is measured.
import { createRequire } from 'node:module';
import { measureAccountLists } from '../tests/bench/accountLists.ts';
import { measureComingAndGoing } from '../tests/bench/comingAndGoing.ts';
import { measureConnection } from '../tests/bench/connection.ts';
import { measureDeviceList } from '../tests/bench/deviceList.ts';
import type { Figure } from '../tests/bench/Figure.ts';
import { measureFileList } from '../tests/bench/fileList.ts';
import { measureInput } from '../tests/bench/input.ts';
import { measureOpening } from '../tests/bench/opening.ts';
import { measurePhone } from '../tests/bench/phone.ts';
import { measurePhotoFolder } from '../tests/bench/photoFolder.ts';
import { measureSharing } from '../tests/bench/sharing.ts';
import { measureTools } from '../tests/bench/tools.ts';
import { measureTransferMemory, measureTransfers } from '../tests/bench/transfers.ts';

const { bundle, findBrowser } = createRequire(import.meta.url)('./prepare.cjs');

const benches: Record<string, (browser: string) => Promise<Figure[]>> = {
  opening: measureOpening,
  connection: measureConnection,
  'device list': measureDeviceList,
  'file list': measureFileList,
  'account lists': measureAccountLists,
  input: measureInput,
  phone: measurePhone,
  'photo folder': measurePhotoFolder,
  transfers: measureTransfers,
  'transfer memory': measureTransferMemory,
  tools: measureTools,
  'coming and going': measureComingAndGoing,
  sharing: measureSharing,
};

/** Several times what the longest takes: a connection that never came up would be waited for until then. */
const STANDSTILL_MS = 30 * 60_000;

// Only figures from the same world can be compared.
process.env.LAB_SEED ??= '';

const chosen = process.argv.slice(2);
const unknown = chosen.find((name) => !Object.hasOwn(benches, name));
if (unknown !== undefined) {
  const names = Object.keys(benches).map((name) => `"${name}"`);
  console.error(`No bench is called "${unknown}". There are ${names.join(', ')}.`);
  process.exit(1);
}
const built = await bundle('account', 'web');
if (!built.ok) throw new Error(built.output);
const browser: string = await findBrowser();

for (const [name, measure] of Object.entries(benches)) {
  if (chosen.length > 0 && !chosen.includes(name)) continue;
  console.log(`\n${name}`);
  const standstill = setTimeout(() => {
    console.error('  This has come to a standstill.');
    process.exit(1);
  }, STANDSTILL_MS);
  for (const { what, measured, unit, bare, aim } of await measure(browser)) {
    const beside =
      bare === undefined ? '' : `  bare ${bare.toFixed(1)} (× ${(measured / bare).toFixed(2)})`;
    console.log(`  ${what}: ${measured.toFixed(1)} ${unit}${beside}${aim ? `  aim: ${aim}` : ''}`);
  }
  clearTimeout(standstill);
}
