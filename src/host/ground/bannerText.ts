// What the banner says of a viewer's latest message, and how much room strangers' words get.
import { plainName } from '#/common/plainName';

export type ChatBannerState = {
  sender: string;
  text: string;
  /** Counts the messages since the banner came up. */
  seq: number;
};

const CHAT_BANNER_MAX_TEXT = 160;

export function truncateBannerText(text: string, max = CHAT_BANNER_MAX_TEXT): string {
  const whole = text.trim();
  if (whole.length <= max) return whole;
  // Half an emoji would show as a box.
  const kept = whole.slice(0, Math.max(0, max - 1)).replace(/[\uD800-\uDBFF]$/, '');
  return `${kept.trimEnd()}…`;
}

/** What strangers call themselves could otherwise pass for words of the app's, or turn those round. */
export function nameInALine(name: string, max: number): string {
  return truncateBannerText(plainName(name).replace(/\s+/g, ' '), max);
}

export function nextChatBanner(
  previous: ChatBannerState | null,
  sender: string,
  text: string,
): ChatBannerState {
  return { sender: sender.trim(), text: truncateBannerText(text), seq: (previous?.seq ?? 0) + 1 };
}
