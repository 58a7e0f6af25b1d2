// A list whose records the user writes: each is edited in a form, and removed after a question.
import { useState } from 'react';
import { ApiError } from '#/api/ApiError';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, type TextValues, translate } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { RECORD_TEXTS, type RecordKind } from './recordTexts';
import { type Change, useLoadedList } from './useLoadedList';
import { type Outcome, useRequest } from './useRequest';

export type Failure = { error: TextKey; values?: TextValues };

export type RecordForm<Draft> = {
  /** Null while the form is closed. */
  draft: Draft | null;
  saving: boolean;
  outcome: Outcome | null;
  edit: (fields: Partial<Draft>) => void;
  /** Does nothing while a save runs. */
  close: () => void;
  save: () => void;
};

type Service<Item, Draft> = {
  read: (signal: AbortSignal) => Promise<readonly Item[]>;
  write: (draft: Draft) => Promise<void>;
};

function saveFailure(kind: RecordKind, error: unknown): Failure {
  const texts = RECORD_TEXTS[kind];
  const refusal = error instanceof ApiError ? error : null;
  if (refusal?.status === 403) return { error: texts.errShareForbidden };
  const msg = refusal?.detail ?? (error instanceof Error ? error.message : String(error));
  return { error: texts.saveError, values: { msg } };
}

export function useRecords<Item, Draft>(kind: RecordKind, { read, write }: Service<Item, Draft>) {
  const texts = RECORD_TEXTS[kind];
  const until = useLifetime();
  const list = useLoadedList<Item, Failure>({
    name: kind,
    read,
    failure: () => ({ error: texts.loadError }),
  });
  const { load, change } = list;
  const [draft, setDraft] = useState<Draft | null>(null);
  const { busy, outcome, tell, run } = useRequest();

  const form: RecordForm<Draft> = {
    draft,
    saving: busy,
    outcome,
    edit: (fields) => setDraft((now) => now && { ...now, ...fields }),
    close() {
      if (busy) return;
      setDraft(null);
      tell(null);
    },
    save() {
      if (!draft) return;
      run(
        async () => {
          await write(draft);
          setDraft(null);
          void load('inPlace');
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
    const failure: Failure = { error: texts.saveError, values: { msg: 'delete' } };
    await change(gone, act, { failure, load: 'inPlace' });
  };

  return { list, form, open: setDraft, remove };
}
