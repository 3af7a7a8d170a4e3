const OPENING = "Fetching '";
const STATUS = /' failed with status '(\d+)'/;

/**
 * Removes the query and the body from the error message of a failed request, as clients of the on-ramp services write
 * it. They contain keys, wallet addresses and the user's entries.
 */
export function withoutRequestDetails(text: string): string {
  const start = text.indexOf(OPENING);
  const status = start < 0 ? undefined : STATUS.exec(text)?.[1];
  if (!status) return text;
  const [address] = text.slice(start + OPENING.length).split(/['?]/, 1);
  return `${text.slice(0, start)}${OPENING}${address}' failed with status '${status}'`;
}
