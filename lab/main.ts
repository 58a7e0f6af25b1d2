// The lab as `npm start` opens it: `node lab/main.ts APP_FOLDER`. PORT chooses another port.
import { startLab } from './Lab.ts';
import { PASSWORD, TECHNICIAN, TWO_STEP } from './service/seed.ts';

const port = Number(process.env.PORT || 4780);
const appFolder = process.argv[2] ?? 'dist/account/web';

const lab = await startLab({ port, appFolder }).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken: end what uses it, or choose another one with PORT.`);
  process.exit(1);
});

console.log(`
Tresolva:          ${lab.url}
Account:           ${TECHNICIAN}, password ${PASSWORD}
Two-step account:  ${TWO_STEP}, same password
E-mails and codes: ${lab.url}/mail
`);

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => lab.stop().then(() => process.exit(0)));
}
