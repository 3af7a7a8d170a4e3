/** "BTC, ETH,," is BTC and ETH. */
export function parseCommaSeparatedString(text: string): string[] {
  return text
    .split(',')
    .map((piece) => piece.trim())
    .filter(Boolean);
}

/** Takes off the quotes around a text, however many pairs. */
export function stripQuotes(text: string): string {
  let [start, end] = [0, text.length];
  while (end > start && (text[start] === '"' || text[start] === "'") && text[start] === text[end - 1]) {
    start++;
    end = Math.max(start, end - 1);
  }
  return text.slice(start, end);
}
