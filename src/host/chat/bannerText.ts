// What the banner says of a viewer's latest message.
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

export function nextChatBanner(
  previous: ChatBannerState | null,
  sender: string,
  text: string,
): ChatBannerState {
  return { sender: sender.trim(), text: truncateBannerText(text), seq: (previous?.seq ?? 0) + 1 };
}
