// What the banner says of a viewer's latest message, and how much room strangers' words get.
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

const DIRECTION_MARKS = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** What strangers call themselves could otherwise pass for words of the app's, or turn those round. */
export function nameInALine(name: string, max: number): string {
  return truncateBannerText(name.replace(DIRECTION_MARKS, '').replace(/\s+/g, ' '), max);
}

export function nextChatBanner(
  previous: ChatBannerState | null,
  sender: string,
  text: string,
): ChatBannerState {
  return { sender: sender.trim(), text: truncateBannerText(text), seq: (previous?.seq ?? 0) + 1 };
}
