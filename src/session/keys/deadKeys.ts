// How a dead key's accent joins the letter that follows it.

const DEAD_KEY_COMPOSE: Record<string, [letters: string, composed: string]> = {
  '^': ['aeiouAEIOU', 'âêîôûÂÊÎÔÛ'],
  '`': ['aeiouAEIOU', 'àèìòùÀÈÌÒÙ'],
  '¨': ['aeiouyAEIOUY', 'äëïöüÿÄËÏÖÜŸ'],
  '´': ['aeiouycnsAEIOUYCNS', 'áéíóúýćńśÁÉÍÓÚÝĆŃŚ'],
  '¸': ['cCsStT', 'çÇşŞţŢ'],
  '~': ['naoNAO', 'ñãõÑÃÕ'],
};

/** One character for both, or nothing when they don't join. A space gives the accent itself. */
export function composeDeadKey(accent: string, char: string): string | undefined {
  if (char === ' ') return accent;
  const [letters, composed] = DEAD_KEY_COMPOSE[accent] ?? ['', ''];
  return composed[letters.indexOf(char)];
}
