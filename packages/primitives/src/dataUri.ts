const LONGEST = 1_000_000;

/** The content of a `data:` URI as text. */
export function readDataUri(uri: string): string | undefined {
  const comma = uri.indexOf(',');
  if (comma === -1 || uri.length > LONGEST) return undefined;
  const body = uri.slice(comma + 1);
  try {
    if (!/;base64$/i.test(uri.slice(0, comma))) return body.includes('%') ? decodeURIComponent(body) : body;
    const bytes = Uint8Array.from(atob(body.trim()), (sign) => sign.charCodeAt(0));
    return new TextDecoder().decode(bytes);
  } catch {
    // Some data URIs contain unescaped percent signs.
    return body;
  }
}
