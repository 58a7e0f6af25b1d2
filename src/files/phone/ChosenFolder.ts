// A folder that the user chose for one purpose, remembered in a small JSON file. The file is read
// once; a choice that cannot be written still holds until the app ends.
import { asObject, asText, type JsonObject, parseJson } from '#/common/json';
import { TaskChain } from '#/common/TaskChain';
import { pickFolder } from '#/platform/storage/pickers';
import { withoutFinalSlash } from './fileNames';
import { documentDirectory, fileInfo, readText, writeText } from './storage';

/** After a cancelled choice, `dir` is the folder from before. */
type FolderChoice = { dir: string | null; cancelled: boolean };

/** Null when the user cancels or the picker fails. */
async function pickSafDirectory(): Promise<string | null> {
  return withoutFinalSlash(await pickFolder().catch(() => '')) || null;
}

export class ChosenFolder {
  readonly #fileName: string;
  readonly #key: string;
  readonly #writes = new TaskChain();
  #config: Promise<JsonObject> | undefined;

  constructor(fileName: string, key: string) {
    this.#fileName = fileName;
    this.#key = key;
  }

  readonly get = async (): Promise<string | null> =>
    asText((await this.#read())[this.#key]) || null;

  readonly change = async (): Promise<FolderChoice> => {
    const dir = await pickSafDirectory();
    if (!dir) return { dir: await this.get(), cancelled: true };
    await this.#store(dir);
    return { dir, cancelled: false };
  };

  /** Asks only when no folder was chosen yet, or that one is gone. */
  readonly ensure = async (): Promise<string | null> => {
    const dir = await this.get();
    return dir && (await fileInfo(dir)).exists ? dir : (await this.change()).dir;
  };

  readonly clear = (): Promise<void> => this.#store(undefined);

  #read(): Promise<JsonObject> {
    this.#config ??= readText(documentDirectory() + this.#fileName).then(
      (text) => asObject(parseJson(text)) ?? {},
      () => ({}),
    );
    return this.#config;
  }

  async #store(dir: string | undefined): Promise<void> {
    const config = this.#read().then((before) => ({ ...before, [this.#key]: dir }));
    this.#config = config;
    await this.#writes
      .run(async () =>
        writeText(documentDirectory() + this.#fileName, JSON.stringify(await config)),
      )
      .catch(() => {});
  }
}
