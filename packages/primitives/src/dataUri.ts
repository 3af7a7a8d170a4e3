const LONGEST = 1_000_000;

/** The text that lies in a `data:` address. */
export function readDataUri(uri: string): string | undefined {
  const comma = uri.indexOf(',');
  if (comma === -1 || uri.length > LONGEST) return undefined;
  const body = uri.slice(comma + 1);
  try {
    if (!/;base64$/i.test(uri.slice(0, comma))) return body.includes('%') ? decodeURIComponent(body) : body;
    const bytes = Uint8Array.from(atob(body.trim()), (sign) => sign.charCodeAt(0));
    return new TextDecoder().decode(bytes);
  } catch {
    // Some write their per cent signs as they are.
    return body;
  }
}
