// A list whose records the user writes: each is edited in a form, and removed after a question.
import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { ApiError } from '#/api/ApiError';
import { accountLife } from '#/api/accountLife';
import { tookTooLong, withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, type TextValues, translate } from '#/i18n/i18n';
import { onAppActiveChange } from '#/platform/device/appState';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { RECORD_TEXTS, type RecordKind } from './recordTexts';
import {
  type Edit,
  editOf,
  type Fields,
  type Form,
  follow,
  type Rules,
  sending,
  shown,
  type UnsentEdits,
} from './UnsentEdits';
import { ANSWER_LIMIT_MS, type Change, type LoadedList, useLoadedList } from './useLoadedList';
import { type Outcome, useRequest } from './useRequest';

// A longer reply is no reason but a gateway's whole page, which would push the form out of sight.
const REASON_MAX_LENGTH = 200;
/** A save looks first at what has become of the record. On a slow line a short text goes out without that. */
const LOOK_LIMIT_MS = 10_000;

export type Failure = { error: TextKey; values?: TextValues };

export type RecordForm<Stored, Filled extends Fields> = {
  /** Null while the form is closed. */
  draft: Form<Stored, Filled> | null;
  saving: boolean;
  outcome: Outcome | null;
  edit: (fields: Partial<Filled>) => void;
  /** Keeps what was typed for the next opening. Does nothing while a save runs. */
  close: () => void;
  /** Drops what was typed. Does nothing while a save runs. */
  cancel: () => void;
  save: () => void;
};

type FailedRemoval<Item> = {
  gone: Change<Item>;
  failure: Failure;
  failedAt: number;
  named: TextValues;
  act: () => Promise<void>;
};

export type RecordService<Item, Stored, Filled extends Fields> = {
  read: (signal: AbortSignal) => Promise<readonly Item[]>;
  /** Null for an item that nobody edits. */
  formOf: (item: Item) => Form<Stored, Filled> | null;
  /** The fields as the service will give them back. */
  asStored: (form: Form<Stored, Filled>) => Filled;
  /** `earlier`: what failed saves have sent, which may have arrived all the same. */
  write: (
    form: Form<Stored, Filled>,
    signal: AbortSignal,
    earlier: readonly Fields[],
  ) => Promise<void>;
  /** What a saved form makes of the list, as far as that can be known without the service. */
  written: (form: Form<Stored, Filled>) => Change<Item>;
  unsent: UnsentEdits<Stored, Filled>;
  rules?: Rules;
  /** What two people wrote may be too long together. */
  fits?: (fields: Filled) => boolean;
  /** Tells the new record of one list from that of another with the same edits. */
  place?: string;
};

function reasonOf(error: unknown): string {
  if (!(error instanceof ApiError) || error.renewal === 'transient') {
    return translate('clientStation.errNetwork');
  }
  const reason = error.detail ?? error.message;
  return reason.length > REASON_MAX_LENGTH ? `HTTP ${error.status}` : reason;
}

function notSaved(kind: RecordKind, error: unknown): Failure {
  return { error: RECORD_TEXTS[kind].saveError, values: { msg: reasonOf(error) } };
}

function saveFailure(kind: RecordKind, error: unknown): Failure {
  const isForbidden = error instanceof ApiError && error.status === 403;
  return isForbidden ? { error: RECORD_TEXTS[kind].errShareForbidden } : notSaved(kind, error);
}

/** Only a later list without the record shows that it was removed after all. */
function stillFailed<Item>(
  { gone, failedAt }: FailedRemoval<Item>,
  { items, loadedAt }: LoadedList<Item, Failure>,
): boolean {
  return (loadedAt ?? 0) <= failedAt || gone(items).length < items.length;
}

export function useRecords<Item, Stored extends { id: string }, Filled extends Fields>(
  kind: RecordKind,
  {
    read,
    formOf,
    asStored,
    write,
    written,
    unsent,
    rules = {},
    fits = () => true,
    place = '',
  }: RecordService<Item, Stored, Filled>,
) {
  const texts = RECORD_TEXTS[kind];
  const until = useLifetime();
  const list = useLoadedList<Item, Failure>({
    name: kind,
    read,
    failure: () => ({ error: texts.loadError }),
  });
  const { load, change } = list;
  const edits = useSyncExternalStore(unsent.subscribe, unsent.get);
  const [openName, setOpenName] = useState('');
  const [removal, setRemoval] = useState<FailedRemoval<Item> | null>(null);
  const { busy, outcome, tell, run } = useRequest();

  const drawn = edits.get(openName);
  /** With letters that no drawing shows yet. */
  const current = () => unsent.get().get(openName);
  const formsOf = (items: readonly Item[]) => items.map(formOf).filter((form) => form !== null);

  const open = (stored: Form<Stored, Filled>) => {
    const leftOf = (name: string) => {
      const edit = unsent.get().get(name);
      return edit && follow({ ...edit, isUnderFingers: false }, formsOf(list.items), rules);
    };
    const id = stored.record?.id;
    const ofNew = `new ${place}`;
    // A new record may have been made although no answer came. What was typed since is that record's.
    const made = leftOf(ofNew);
    const madeId = made?.base.record?.id;
    if (made === null || madeId) unsent.put(ofNew, null);
    if (made && madeId) unsent.put(madeId, made);
    const name = id ?? ofNew;
    unsent.put(name, leftOf(name) ?? editOf(stored));
    setOpenName(name);
    tell(null);
    // The list may be from an hour ago.
    if (id) void load('quiet');
  };
  const followList = useEffectEvent((items: readonly Item[]) => {
    const edit = current();
    if (!edit) return;
    const latest = follow(edit, formsOf(items), rules);
    if (!edit.isUnderFingers) unsent.put(openName, latest ?? editOf(edit.base));
    else if (!latest) unsent.put(openName, null);
  });
  const newest = useRef(list.items);
  useEffect(() => {
    newest.current = list.items;
    // One that comes while a save runs counts once that has failed.
    if (!busy) followList(list.items);
  }, [list.items, busy]);

  const isOpen = drawn !== undefined;
  const refresh = useEffectEvent(() => void load('quiet'));
  useEffect(() => {
    // The form may have waited in a pocket.
    if (isOpen) return onAppActiveChange((active) => active && refresh());
  }, [isOpen]);

  /** The list that shows what has become of the edited record. */
  const look = async (edit: Edit<Stored, Filled>, life: AbortSignal) => {
    if (!edit.base.record) {
      return edit.listedBefore ? list.latest(ANSWER_LIMIT_MS, life) : list.items;
    }
    return list.latest(LOOK_LIMIT_MS, life).catch((error: unknown) => {
      // Another load may have brought it meanwhile.
      if (tookTooLong(error)) return newest.current;
      throw error;
    });
  };

  const type = (fields: Partial<Filled>) => {
    const edit = current();
    if (!edit) return;
    unsent.put(openName, { ...edit, mine: { ...edit.mine, ...fields }, isUnderFingers: true });
  };

  const form: RecordForm<Stored, Filled> = {
    draft: drawn ? shown(drawn) : null,
    saving: busy,
    outcome,
    edit: type,
    close() {
      if (!busy) setOpenName('');
    },
    cancel() {
      if (!busy) unsent.put(openName, null);
    },
    save() {
      if (!drawn) return;
      run(
        async () => {
          // What it shows counts as typed.
          type({});
          // It may take several calls, of which none must go out in the name of the next account.
          const life = accountLife();
          const forms = formsOf(await look(drawn, life));
          const edit = current();
          const latest = edit && follow(edit, forms, rules);
          if (latest) {
            const stored = asStored(shown(latest));
            if (!fits(stored)) return unsent.put(openName, latest);
            const sent = sending(latest, stored, list.loadedAt === null ? null : forms);
            unsent.put(openName, sent);
            const send = (signal: AbortSignal) => write(shown(sent), signal, latest.sent);
            await withTimeLimit(ANSWER_LIMIT_MS, send, life);
            // The row changes at once.
            void change(written(shown(sent)), async () => undefined, { load: 'inPlace' });
            // A last letter may have come meanwhile.
            if (current() !== sent) return;
          }
          unsent.put(openName, null);
          setRemoval(null);
        },
        (error) => {
          // A part of it may have been saved all the same.
          void load('quiet');
          return saveFailure(kind, error);
        },
      );
    },
  };

  const remove = async (named: TextValues, gone: Change<Item>, act: () => Promise<void>) => {
    const action = translate(texts.delete);
    const message = translate(texts.deleteConfirm, named);
    if (!(await confirmDialog({ title: action, message, action, destructive: true, until })))
      return;
    setRemoval(null);
    const noteFailure = (error: unknown) =>
      setRemoval({ named, gone, act, failure: notSaved(kind, error), failedAt: Date.now() });
    await change(gone, () => act().catch(noteFailure), { load: 'inPlace' });
  };

  const unremoved = removal && stillFailed(removal, list) ? removal : null;
  const retry = () => {
    setRemoval(null);
    void load('inPlace');
    if (unremoved) void remove(unremoved.named, unremoved.gone, unremoved.act);
  };

  const error = unremoved?.failure ?? list.error;
  return { list: { ...list, error }, form, open, remove, retry };
}
