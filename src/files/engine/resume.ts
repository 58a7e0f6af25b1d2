// The rules by which a transfer that was cut goes on: one download and one upload are remembered,
// for the same host only, and for three attempts that bring no new byte.
import { canAskAgain, type PartialTransfer, type SendIntent } from './progress';

const MAX_RESUME_ATTEMPTS = 3;
const MAX_SEND_RESUME_ATTEMPTS = 3;

type Attempts = {
  /** Launched since the transfer last moved. */
  attempts: number;
  peerId: string;
  /** Set while an attempt runs. */
  activeId?: string;
};

type ResumeState = { pending: (Attempts & { partial: PartialTransfer }) | null };

export type ResumeEvent =
  | { t: 'partial'; partial: PartialTransfer; peerId: string }
  | { t: 'ready'; peerId: string }
  | { t: 'launched' | 'completed' | 'giveUp'; id: string }
  | { t: 'reset' };

type ResumeStep = { state: ResumeState; discard?: PartialTransfer; resume?: PartialTransfer };

export const INITIAL_RESUME_STATE: ResumeState = { pending: null };

function areOneDownload(one: PartialTransfer, other: PartialTransfer): boolean {
  return one.path && other.path ? one.path === other.path : one.id === other.id;
}

export function reduceResume(state: ResumeState, event: ResumeEvent): ResumeStep {
  const { pending } = state;
  if (event.t === 'partial') {
    const { partial, peerId } = event;
    if (!canAskAgain(partial)) return { state };
    const same = pending && areOneDownload(pending.partial, partial) ? pending : null;
    // One that has brought nothing takes no other's place.
    if (pending && !same && partial.bytes === 0) return { state };
    const attempts = same && partial.bytes <= same.partial.bytes ? same.attempts : 0;
    return {
      state: { pending: { partial, attempts, peerId } },
      discard: same ? undefined : pending?.partial,
    };
  }
  if (!pending) return { state };
  const { partial, attempts, peerId, activeId } = pending;
  const givenUp = { state: INITIAL_RESUME_STATE, discard: partial };
  switch (event.t) {
    case 'ready':
      if (peerId !== event.peerId) return givenUp;
      // It asks for nothing yet, so nothing can fail.
      if (partial.paused) return { state, resume: partial };
      if (attempts >= MAX_RESUME_ATTEMPTS) return givenUp;
      return { state: { pending: { partial, attempts: attempts + 1, peerId } }, resume: partial };
    case 'launched':
      return { state: { pending: { ...pending, activeId: event.id } } };
    case 'completed':
      return { state: (activeId ?? partial.id) === event.id ? INITIAL_RESUME_STATE : state };
    case 'giveUp':
      return (activeId ?? partial.id) === event.id ? givenUp : { state };
    case 'reset':
      return givenUp;
  }
}

type SendResumeState = { pending: (Attempts & { intent: SendIntent }) | null };

export type SendResumeEvent =
  | { t: 'interrupted'; intent: SendIntent; peerId: string }
  | { t: 'ready'; peerId: string }
  | { t: 'launched' | 'progress' | 'completed' | 'giveUp'; id: string }
  | { t: 'reset' };

type SendResumeStep = { state: SendResumeState; gaveUp?: true; resume?: SendIntent };

export const INITIAL_SEND_RESUME_STATE: SendResumeState = { pending: null };

export function reduceSendResume(state: SendResumeState, event: SendResumeEvent): SendResumeStep {
  const { pending } = state;
  const givenUp: SendResumeStep = { state: INITIAL_SEND_RESUME_STATE, gaveUp: true };
  if (event.t === 'interrupted') {
    const { intent, peerId } = event;
    const isSame =
      pending?.intent.localPath === intent.localPath && pending.intent.destDir === intent.destDir;
    const attempts = isSame ? pending.attempts : 0;
    const isSpent = attempts >= MAX_SEND_RESUME_ATTEMPTS && !intent.paused;
    if (intent.size <= 0 || isSpent) return givenUp;
    return { state: { pending: { intent, attempts, peerId } } };
  }
  if (!pending) return { state };
  const { intent, attempts, peerId, activeId } = pending;
  switch (event.t) {
    case 'ready':
      if (activeId !== undefined) return { state };
      if (peerId !== event.peerId) return givenUp;
      if (intent.paused) return { state, resume: intent };
      if (attempts >= MAX_SEND_RESUME_ATTEMPTS) return givenUp;
      return { state: { pending: { ...pending, attempts: attempts + 1 } }, resume: intent };
    case 'launched':
      return { state: { pending: { ...pending, activeId: event.id } } };
    case 'progress':
      return { state: activeId === event.id ? { pending: { ...pending, attempts: 0 } } : state };
    case 'completed':
      return { state: (activeId ?? intent.id) === event.id ? INITIAL_SEND_RESUME_STATE : state };
    case 'giveUp':
      return (activeId ?? intent.id) === event.id ? givenUp : { state };
    case 'reset':
      return { state: INITIAL_SEND_RESUME_STATE };
  }
}
