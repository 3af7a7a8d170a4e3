/** A failed request's text without the query and the body: they hold keys, wallets and what the user has filled in. */
export function withoutRequestDetails(message: string): string {
  return message.replace(
    /Fetching '([^'?]*)[\s\S]*?' failed with status '(\d+)'[\s\S]*/,
    "Fetching '$1' failed with status '$2'",
  );
}
