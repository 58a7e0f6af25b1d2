// A line of the session's chat, the same from either end.
import { asObject } from '#/common/json';

export const CHAT_MESSAGE_TYPE = 'chat';

export type ChatMessage = { type: typeof CHAT_MESSAGE_TYPE; text: string };

export function buildChatMessage(text: string): string {
  return JSON.stringify({ type: CHAT_MESSAGE_TYPE, text } satisfies ChatMessage);
}

export function isChatMessage(value: unknown): value is ChatMessage {
  const message = asObject(value);
  return message?.type === CHAT_MESSAGE_TYPE && typeof message.text === 'string';
}
