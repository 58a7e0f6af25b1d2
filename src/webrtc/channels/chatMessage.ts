// A line of the session's chat, the same from either end.
import { asObject } from '#/common/json';

const CHAT_MESSAGE_TYPE = 'chat';

export type ChatMessage = { type: typeof CHAT_MESSAGE_TYPE; text: string };

export function isChatMessage(value: unknown): value is ChatMessage {
  const message = asObject(value);
  return message?.type === CHAT_MESSAGE_TYPE && typeof message.text === 'string';
}
