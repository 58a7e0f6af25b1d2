// The lab as `npm start` opens it: `node lab/main.ts`. PORT chooses another port.
import { startLab } from './Lab.ts';
import { PASSWORD, TECHNICIAN, TWO_STEP } from './service/seed.ts';

const port = Number(process.env.PORT || 4780);

function giveUp(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}

if (!Number.isInteger(port) || port < 0 || port > 65_535)
  giveUp(`PORT is no port: ${process.env.PORT}`);

const lab = await startLab({ port, appFolder: 'dist/account/web', computer: true }).catch(
  (error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE') throw error;
    return giveUp(`Port ${port} is taken: end what uses it, or choose another one with PORT.`);
  },
);

console.log(`
Tresolva:          ${lab.url}
Second phone:      ${lab.secondPhoneUrl}
Quick support:     ${lab.quickSupportUrl}
Account:           ${TECHNICIAN}, password ${PASSWORD}
Two-step account:  ${TWO_STEP}, same password
E-mails and codes: ${lab.url}/mail
Habits:            LAB_SEED=${lab.habits.seed} brings them back
`);

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => lab.stop().then(() => process.exit(0)));
}
