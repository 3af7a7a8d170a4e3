const LONGEST_SHOWN = 4000;
/** Anybody who reads a signed permission could use it, so these fields are left out. */
const SIGNED = /signature|authorizationList|^data$|^txs$|^steps$|^[rs]$|^yParity$/i;

/** Converts any value to readable text, without signatures and signed calls. */
export function stringifyDebug(value: unknown): string {
  const write = (key: string, part: unknown) => {
    if (SIGNED.test(key)) return '(left out)';
    return typeof part === 'bigint' ? part.toString() : part;
  };
  return JSON.stringify(value, write, 2) ?? String(value);
}

export const truncateForDisplay = (text: string) =>
  text.length > LONGEST_SHOWN ? `${text.slice(0, LONGEST_SHOWN)}…` : text;
