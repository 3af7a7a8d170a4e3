export type ShortenOptions = {
  /** A string of this length or longer is shortened. */
  truncatedCharLimit?: number;
  truncatedStartChars?: number;
  truncatedEndChars?: number;
  skipCharacterInEnd?: boolean;
};

/** Returns "abcd...klmn", for example. For an address use `renderShortAddress`. */
export function shortenString(
  text = '',
  { truncatedCharLimit = 15, truncatedStartChars = 7, truncatedEndChars = 5, skipCharacterInEnd }: ShortenOptions = {},
): string {
  // Counts code points, so that no emoji is split.
  const characters = [...text];
  if (characters.length < truncatedCharLimit) return text;
  const end = skipCharacterInEnd || truncatedEndChars === 0 ? [] : characters.slice(-truncatedEndChars);
  return `${characters.slice(0, truncatedStartChars).join('')}...${end.join('')}`;
}
