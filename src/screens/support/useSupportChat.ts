// The talk with the support assistant: one question at a time. One that fails stays in the talk, and
// goes out again with the next.
import { useState } from 'react';
import { useRequest } from '../shared/useRequest';
import {
  boundHistory,
  chatSupport,
  SupportApiError,
  type SupportChatMessage,
  supportErrorKey,
} from './supportApi';

type Said = SupportChatMessage & { number: number };

function append(talk: readonly Said[], message: SupportChatMessage): Said[] {
  return boundHistory([...talk, { ...message, number: (talk.at(-1)?.number ?? 0) + 1 }]);
}

export function useSupportChat() {
  const [talk, setTalk] = useState<readonly Said[]>([]);
  const { busy, outcome, tell, run } = useRequest();

  const ask = (question: string) =>
    run(
      async () => {
        const asked = append(talk, { role: 'user', content: question.trim() });
        setTalk(asked);
        const { answer } = await chatSupport(asked);
        setTalk(append(asked, { role: 'assistant', content: answer }));
      },
      (failure) => supportErrorKey(failure instanceof SupportApiError ? failure.code : 'UNKNOWN'),
    );

  const error = outcome && 'error' in outcome ? outcome.error : null;
  return { talk, busy, error, ask, forgetError: () => tell(null) };
}
