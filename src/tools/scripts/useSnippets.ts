// The technician's own scripts as they are stored, and the one that is being written. What could not
// be saved stays in the editor.
import { useEffect, useState } from 'react';
import { outcomeOf } from '../shared/outcome';
import { generateSnippetId, loadSnippets, type ScriptSnippet, saveSnippets } from './snippetFile';

/**
 * In an edit the object still carries the stored `createdAt` at run time; the type just leaves it
 * out, and `withDraft` doesn't copy it.
 */
export type Draft = Omit<ScriptSnippet, 'createdAt'> & { mode: 'add' | 'edit' };

export type Snippets = ReturnType<typeof useSnippets>;

export const isComplete = ({ name, script }: Draft) => name.trim() !== '' && script.trim() !== '';

/**
 * The id decides between replacing and adding, not `mode`. A known id keeps its place and its
 * `createdAt`; an unknown one goes to the end with the present time, even if the draft began as an
 * edit of a snippet since removed.
 */
function withDraft(stored: ScriptSnippet[], { id, name, description, script }: Draft) {
  const written = { id, name: name.trim(), description: description.trim(), script };
  return stored.some((snippet) => snippet.id === id)
    ? stored.map((snippet) => (snippet.id === id ? { ...snippet, ...written } : snippet))
    : [...stored, { ...written, createdAt: Date.now() }];
}

export function useSnippets(visible: boolean) {
  const [list, setList] = useState<ScriptSnippet[] | null>(null);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [saveError, setSaveError] = useState<string | null>(null);

  // The flag drops a read that ends after hiding or unmounting. Each new showing reads the file
  // again.
  useEffect(() => {
    if (!visible) return;
    let isShown = true;
    void loadSnippets().then((stored) => isShown && setList(stored));
    return () => {
      isShown = false;
    };
  }, [visible]);

  // The list takes what `saveSnippets` resolves to. On a failure it stays as it was, and the error
  // text is kept. The returned boolean tells `save` whether the editor may close.
  const store = async (change: (stored: ScriptSnippet[]) => ScriptSnippet[]) => {
    const { result, error } = await outcomeOf(() => saveSnippets(change));
    if (result) setList(result);
    setSaveError(error ?? null);
    return result !== undefined;
  };
  // Opening, typing and closing all pass here, so an old save error doesn't outlive the draft it
  // was about.
  const write = (next: Draft | null) => {
    setDraft(next);
    setSaveError(null);
  };

  return {
    /** Null until the file is read. */
    list,
    draft,
    saveError,
    write,
    add: () =>
      write({ mode: 'add', id: generateSnippetId(), name: '', description: '', script: '' }),
    edit: (snippet: ScriptSnippet) => write({ ...snippet, mode: 'edit' }),
    remove: (id: string) => store((stored) => stored.filter((snippet) => snippet.id !== id)),
    save: async () => {
      if (!draft || !isComplete(draft)) return;
      const isSaved = await store((stored) => withDraft(stored, draft));
      // What was typed meanwhile is not saved yet.
      if (isSaved) setDraft((now) => (now === draft ? null : now));
    },
  };
}
