/** A value in the build's settings, "true" or "false", overrides the remote flag. */
export function getFeatureFlagValue<Value>(buildValue: string | undefined, remoteValue: Value): boolean | Value {
  if (buildValue === 'true') return true;
  return buildValue === 'false' ? false : remoteValue;
}

/** The country codes of a comma-separated string, in upper case. */
export function parseBlockedCountriesEnv(text: string | undefined): string[] {
  return splitList(text ?? '').map((code) => code.toUpperCase());
}

/**
 * The assets of a comma-separated string or a list of strings, in lower case and without quotes. Empty for any other
 * value.
 */
export function parseAllowlistAssets(value: unknown): string[] {
  const entries = typeof value === 'string' ? splitList(value) : value;
  if (!Array.isArray(entries) || !entries.every((entry) => typeof entry === 'string')) return [];
  return entries.map((entry) => unquote(entry).trim().toLowerCase()).filter(Boolean);
}

function splitList(text: string): string[] {
  return text
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean);
}

function unquote(entry: string): string {
  const inner = /^(["'])([\s\S]*)\1$/.exec(entry)?.[2];
  return inner === undefined ? entry : unquote(inner);
}
