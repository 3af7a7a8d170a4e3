const OPENING = "Fetching '";
const STATUS = /' failed with status '(\d+)'/;

/**
 * The text of a failed request without the query and the body, as clients of the on-ramp services write it: they hold
 * keys, wallets and what the user has filled in.
 */
export function withoutRequestDetails(text: string): string {
  const start = text.indexOf(OPENING);
  const status = start < 0 ? undefined : STATUS.exec(text)?.[1];
  if (!status) return text;
  const [address] = text.slice(start + OPENING.length).split(/['?]/, 1);
  return `${text.slice(0, start)}${OPENING}${address}' failed with status '${status}'`;
}
