export type ShortenOptions = {
  /** A text of this length or longer is shortened. */
  truncatedCharLimit?: number;
  truncatedStartChars?: number;
  truncatedEndChars?: number;
  skipCharacterInEnd?: boolean;
};

/** "abcd...klmn". Not for an address, which has `renderShortAddress`. */
export function shortenString(
  text = '',
  { truncatedCharLimit = 15, truncatedStartChars = 7, truncatedEndChars = 5, skipCharacterInEnd }: ShortenOptions = {},
): string {
  // By code points: half of an emoji is no character.
  const characters = [...text];
  if (characters.length < truncatedCharLimit) return text;
  const end = skipCharacterInEnd || truncatedEndChars === 0 ? [] : characters.slice(-truncatedEndChars);
  return `${characters.slice(0, truncatedStartChars).join('')}...${end.join('')}`;
}
