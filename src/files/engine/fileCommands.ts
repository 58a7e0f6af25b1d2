// The engine never touches a file itself: these are the commands it gives to whoever does.
import type { Binary } from '#/common/binary';
import type { DirectoryListing, FileInfo, ListingQuery } from './listing';

/** The first bytes of a file, on disk. */
export type KeptFile = { path: string; bytes: number };

type Nothing = Record<string, never>;

type Commands = {
  get_home_directory(args: Nothing): string;
  list_drives(args: Nothing): DirectoryListing;
  list_directory(args: { path: string } & ListingQuery): DirectoryListing;
  /** Fails for what may not or cannot be sent. */
  get_file_info(args: { path: string }): FileInfo;
  /** Gives no bytes at the end of the file, and when it cannot be read. */
  ft_read_chunk(args: { path: string; offset: number; len: number }): Uint8Array<ArrayBuffer>;
  /** With a `resumePath`, goes on with that kept file from `resumeOffset`. Gives the file's name. */
  ft_open_write(args: {
    transferId: string;
    filename: string;
    /** Of the whole file, where it is known. */
    size?: number;
    destDir?: string;
    resumePath?: string;
    resumeOffset?: number;
  }): string;
  ft_write_chunk(args: { transferId: string; data: Binary }): void;
  /** Saves the file and says where. */
  ft_close_write(args: { transferId: string }): string;
  ft_suspend_write(args: { transferId: string; total: number }): KeptFile;
  ft_abort_write(args: { transferId: string }): void;
  ft_find_partial(args: { transferId: string; filename: string; total: number }): KeptFile | null;
  ft_discard_partial(args: { path: string }): void;
};

type FileCommand = keyof Commands;
export type CommandArgs<Command extends FileCommand> = Parameters<Commands[Command]>[0];
type CommandResult<Command extends FileCommand> = Promise<ReturnType<Commands[Command]>>;

export type FileCommandSet = {
  [Command in FileCommand]: (args: CommandArgs<Command>) => CommandResult<Command>;
};

export type FileInvoke = <Command extends FileCommand>(
  command: Command,
  args: CommandArgs<Command>,
) => CommandResult<Command>;

export function invokerOf(commands: FileCommandSet): FileInvoke {
  return (command, args) => commands[command](args);
}
