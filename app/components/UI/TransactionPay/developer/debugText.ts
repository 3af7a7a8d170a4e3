const LONGEST_SHOWN = 4000;
/** Signed permissions could be used by whoever reads them. */
const SIGNED = /signature|authorizationList|^data$|^txs$|^steps$|^[rs]$|^yParity$/i;

/** Any value as a text to read. Signatures and signed calls are left out. */
export function stringifyDebug(value: unknown): string {
  const write = (key: string, part: unknown) => {
    if (SIGNED.test(key)) return '(left out)';
    return typeof part === 'bigint' ? part.toString() : part;
  };
  return JSON.stringify(value, write, 2) ?? String(value);
}

export const truncateForDisplay = (text: string) =>
  text.length > LONGEST_SHOWN ? `${text.slice(0, LONGEST_SHOWN)}…` : text;
