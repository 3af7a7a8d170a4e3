/** Splits a list and drops empty entries: "BTC, ETH,," gives BTC and ETH. */
export function parseCommaSeparatedString(text: string): string[] {
  return text
    .split(',')
    .map((piece) => piece.trim())
    .filter(Boolean);
}

/** Removes all pairs of quotes around a text. */
export function stripQuotes(text: string): string {
  let [start, end] = [0, text.length];
  while (end > start && (text[start] === '"' || text[start] === "'") && text[start] === text[end - 1]) {
    start++;
    end = Math.max(start, end - 1);
  }
  return text.slice(start, end);
}
