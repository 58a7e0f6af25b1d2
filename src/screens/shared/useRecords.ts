// A list whose records the user writes: each is edited in a form, and removed after a question.
import { useEffect, useEffectEvent, useState } from 'react';
import { ApiError } from '#/api/ApiError';
import { accountLife } from '#/api/accountLife';
import { withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, type TextValues, translate } from '#/i18n/i18n';
import { onAppActiveChange } from '#/platform/device/appState';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { RECORD_TEXTS, type RecordKind } from './recordTexts';
import type { UnsentDrafts } from './UnsentDrafts';
import { ANSWER_LIMIT_MS, type Change, type LoadedList, useLoadedList } from './useLoadedList';
import { type Outcome, useRequest } from './useRequest';

// A longer reply is no reason but a gateway's whole page, which would push the form out of sight.
const REASON_MAX_LENGTH = 200;
/** A save sends the whole form. Over a list that is older, it asks first what has become of the record. */
const FRESH_MS = 60_000;

export type Failure = { error: TextKey; values?: TextValues };

export type RecordForm<Draft> = {
  /** Null while the form is closed. */
  draft: Draft | null;
  saving: boolean;
  outcome: Outcome | null;
  edit: (fields: Partial<Draft>) => void;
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

/** What every form knows of its record. */
type RecordDraft = {
  editing: 'new' | { id: string };
  readOnly?: boolean;
  /** The list's IDs when a save failed, after which nobody here knows whether a new record was made.
   * Null also where no list had come: any record may then be an old one. */
  listedBefore: readonly string[] | null;
};

type Service<Item, Draft extends RecordDraft> = {
  read: (signal: AbortSignal) => Promise<readonly Item[]>;
  /** An item in the form that shows now; null for one that nobody edits. */
  formOf: (item: Item, now: Draft) => Draft | null;
  write: (draft: Draft, signal: AbortSignal) => Promise<void>;
  /** What a saved draft makes of the list, as far as that can be known without the service. */
  written: (draft: Draft) => Change<Item>;
  unsent: UnsentDrafts<Draft>;
  /** What becomes of a field that somebody else has changed meanwhile. Without it, what was typed counts, and
   * theirs once the form had closed. */
  keepBoth?: (theirs: Draft, typed: Draft, sent: Draft | null) => Partial<Draft>;
  /** Tells the new record of one list from that of another with the same drafts. */
  place?: string;
  /** What a failed save, which may have done a part of its work, changes in the draft. */
  afterFailure: (listedBefore: readonly string[] | null) => Partial<Draft>;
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

export function useRecords<Item, Draft extends RecordDraft>(
  kind: RecordKind,
  {
    read,
    formOf,
    write,
    written,
    unsent,
    keepBoth = () => ({}),
    place = '',
    afterFailure,
  }: Service<Item, Draft>,
) {
  const texts = RECORD_TEXTS[kind];
  const until = useLifetime();
  const list = useLoadedList<Item, Failure>({
    name: kind,
    read,
    failure: () => ({ error: texts.loadError }),
  });
  const { load, change } = list;
  /** The record in the form, with what an earlier opening left; null while the form is closed. */
  const [record, setRecord] = useState<Draft | null>(null);
  /** What was typed since it opened. */
  const [typed, setTyped] = useState<Partial<Draft>>({});
  /** What was sent since then: it may have arrived although no answer came. */
  const [sent, setSent] = useState<Draft | null>(null);
  const [removal, setRemoval] = useState<FailedRemoval<Item> | null>(null);
  const { busy, outcome, tell, run } = useRequest();

  const draft = record && { ...record, ...typed };
  const nameOf = ({ editing }: Draft) => (editing === 'new' ? `new ${place}` : editing.id);

  const storedIn = (item: Item, now: Draft) => {
    const editing = formOf(item, now)?.editing;
    return editing && editing !== 'new' ? editing : null;
  };
  /** What a save that failed has made all the same of this new record: saving it again, as the one in the
   * list, would change nothing. */
  const madeOf = (now: Draft, items: readonly Item[], listedBefore = now.listedBefore) => {
    if (now.editing !== 'new' || !listedBefore) return undefined;
    return items
      .map((item) => {
        const stored = storedIn(item, now);
        if (!stored || listedBefore.includes(stored.id)) return null;
        const [saved] = written({ ...now, editing: stored })([item]);
        return JSON.stringify(saved) === JSON.stringify(item) ? stored : null;
      })
      .find((stored) => stored !== null);
  };

  const keepTyped = (over: Draft, fields: Partial<Draft>) => {
    unsent.keep(nameOf(over), over, fields);
    setTyped((now) => ({ ...now, ...fields }));
  };
  /** Puts what was typed over the record as it is now. */
  const show = (stored: Draft, since: Partial<Draft>, lastSent: Draft | null): Draft => {
    const name = nameOf(stored);
    const own = unsent.over(name, stored);
    const latest = stored.readOnly ? stored : unsent.restore(name, stored);
    const fields = { ...since, ...keepBoth(latest, own, lastSent) };
    setRecord(latest);
    keepTyped(latest, fields);
    return { ...latest, ...fields };
  };
  const catchUp = (before: Draft, items: readonly Item[]): Draft => {
    const forms = items.map((item) => formOf(item, before));
    const stored = forms.find((form) => form && nameOf(form) === nameOf(before));
    return stored ? show(stored, typed, sent) : { ...before, ...typed };
  };

  const open = (stored: Draft) => {
    const name = nameOf(stored);
    if (madeOf(unsent.over(name, stored), list.items)) unsent.drop(name);
    setTyped({});
    setSent(null);
    show(stored, {}, null);
    // The list may be from an hour ago.
    if (stored.editing !== 'new') void load('quiet');
  };
  const follow = useEffectEvent((items: readonly Item[]) => {
    if (!record || !draft) return;
    if (madeOf(draft, items)) return form.cancel();
    catchUp(record, items);
  });
  useEffect(() => {
    // One that comes while a save runs counts once that has failed.
    if (!busy) follow(list.items);
  }, [list.items, busy]);

  const isOpen = record !== null;
  const refresh = useEffectEvent(() => void load('quiet'));
  useEffect(() => {
    // The form may have waited in a pocket.
    if (isOpen) return onAppActiveChange((active) => active && refresh());
  }, [isOpen]);

  const edit = (fields: Partial<Draft>) => {
    if (record) keepTyped(record, fields);
  };
  const close = () => {
    if (busy) return;
    setRecord(null);
    tell(null);
  };

  const form: RecordForm<Draft> = {
    draft,
    saving: busy,
    outcome,
    edit,
    close,
    cancel() {
      if (draft && !busy) unsent.drop(nameOf(draft));
      close();
    },
    save() {
      if (!record || !draft) return;
      run(
        async () => {
          // It may take several calls, of which none must go out in the name of the next account.
          const life = accountLife();
          const isOld = Date.now() - (list.loadedAt ?? 0) > FRESH_MS;
          const isInDoubt = draft.editing === 'new' ? draft.listedBefore !== null : isOld;
          const items = isInDoubt ? await withTimeLimit(ANSWER_LIMIT_MS, read, life) : [];
          const latest = catchUp(record, items);
          // More may have been typed since it was made.
          const made = sent && madeOf(sent, items, latest.listedBefore);
          const saved = made ? { ...latest, editing: made } : latest;
          if (!madeOf(latest, items)) {
            if (!made) setSent(latest);
            await withTimeLimit(ANSWER_LIMIT_MS, (signal) => write(saved, signal), life);
          }
          unsent.drop(nameOf(draft));
          setRecord(null);
          setRemoval(null);
          // The row changes at once: a form opened on its old values would save them over the new.
          void change(written(saved), async () => undefined, { load: 'inPlace' });
        },
        (error) => {
          // A part of it may have been saved all the same.
          const ids = list.items.flatMap((item) => storedIn(item, draft)?.id ?? []);
          const listed = list.loadedAt === null ? null : ids;
          if (!until.aborted) edit(afterFailure(draft.listedBefore ?? listed));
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
