export const Keys = { Period: '.', Back: 'delete' } as const;

export type KeypadKey = `${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9}` | (typeof Keys)[keyof typeof Keys];

const MOST_WHOLE_DIGITS = 30;

/** The text after a key press. Unchanged when the key would give an invalid amount. */
export function pressKey(text: string, key: KeypadKey, decimals: number): string {
  if (key === Keys.Back) return text.slice(0, -1);
  if (key === Keys.Period) return decimals === 0 || text.includes('.') ? text : `${text || '0'}.`;
  const [whole = '', fraction] = text.split('.');
  const isFull = fraction === undefined ? whole.length >= MOST_WHOLE_DIGITS : fraction.length >= decimals;
  if (isFull) return text;
  return text === '0' ? key : text + key;
}
