import { isObject } from '@nembra/primitives';

/** Adds a query to the path. Empty strings, lists and objects, 0 and false are left out. */
export function buildUrlWithParams(path: string, params: Readonly<Record<string, unknown>> = {}): string {
  const query = new URLSearchParams();
  for (const [key, value] of Object.entries(params)) {
    if (!key || !value) continue;
    const text = toText(value);
    if (text) query.append(key, text);
  }
  const text = query.toString();
  return text ? `${path}?${text}` : path;
}

function toText(value: unknown): string {
  if (Array.isArray(value)) return value.join(',');
  if (isObject(value)) return Object.keys(value).length > 0 ? JSON.stringify(value) : '';
  return String(value);
}
