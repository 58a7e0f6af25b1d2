// The process of one computer of the lab. It is started by startComputer and speaks only with it.
import { Computer } from './Computer.ts';
import type { Command, Reply } from './control.ts';

let computer: Computer | undefined;

async function obey(command: Command): Promise<void> {
  if (command.name === 'start') {
    computer = new Computer(command.address, command.options);
    await computer.online;
  }
  if (!computer) throw new Error('The computer has not been started.');
  if (command.name === 'change') computer.change(command.options);
}

process.on('message', async (command: Command) => {
  const { id } = command;
  let reply: Reply;
  try {
    await obey(command);
    if (!computer) return;
    reply = { id, sight: computer.look(), received: computer.received.splice(0) };
  } catch (error) {
    reply = { id, error: String(error) };
  }
  process.send?.(reply);
});

// Nobody is left to look at it.
process.on('disconnect', () => process.exit());
