// The process of one computer of the lab. It is started by startComputer and speaks only with it.
import { flushCompileCache } from 'node:module';
import { Computer } from './Computer.ts';
import type { Command, Reply } from './control.ts';
import { prepareForViewer } from './peer/Peer.ts';

const say = (reply: Reply) => process.send?.(reply);

let computer: Computer | undefined;

async function obey(command: Command): Promise<void> {
  const { id } = command;
  try {
    if (command.name === 'start') {
      computer = new Computer(command.place, command.options);
      prepareForViewer();
      await computer.goOnline();
    } else await computer?.obey(command);
    if (!computer) throw new Error('The computer has not been started.');
    const file = command.name === 'examineFile' ? await computer.files.examine(command.path) : null;
    say({ id, file, sight: computer.look(), received: computer.received.splice(0) });
  } catch (error) {
    say({ id, error: error instanceof Error ? error.message : String(error) });
  }
}

// It ends by a signal, when Node saves nothing of what it has compiled.
flushCompileCache();
process.on('message', obey);
// Nobody is left to look at it.
process.on('disconnect', () => process.exit());
