import { PROJECT_ID_PLACEHOLDER } from '@nembra/network-controller';
import { NODARA_PROJECT_ID } from '~/constants/network';

export const MAX_RPC_DISPLAY_LENGTH = 36;

type Text = string | null | undefined;

/** Removes the last segment of the path, which may be a key. */
export function hideKeyFromUrl<Url extends Text>(url: Url): Url {
  if (!url?.includes('/')) return url;
  const [, scheme, rest] = /^(https?:\/\/)(.*)$/.exec(url) ?? [];
  const hidden = scheme ? `${scheme}${rest?.replace(/\/[^/]*$/, '')}` : url.slice(0, url.lastIndexOf('/'));
  return hidden as Url;
}

/** Leaves host, path, query and fragment. */
export function hideProtocolFromUrl<Url extends Text>(url: Url): Url {
  return showParts(url, ({ search, hash }) => `${search}${hash}`);
}

/** Leaves host and path. */
export function stripProtocol<Url extends Text>(url: Url): Url {
  return showParts(url, () => '');
}

/** Removes the path with the project's key from a URL of the node provider. */
export function stripKeyFromNodaraUrl<Url extends Text>(url: Url): Url {
  const ending = [PROJECT_ID_PLACEHOLDER, NODARA_PROJECT_ID]
    .map((key) => `/v3/${key}`)
    .find((end) => url?.endsWith(end));
  return (ending ? url?.replace(ending, '') : url) as Url;
}

/** Writes a URL for a table row: without scheme and key, and shortened if it is too long. */
export function formatRpcUrlForDisplay(url: string): string {
  // Remove the query, which may hold a key, and a trailing slash, or it would be removed instead of the key before it.
  const withoutQuery = url.replace(/[?#].*$/s, '').replace(/([^:/])\/+$/, '$1');
  const text = hideProtocolFromUrl(hideKeyFromUrl(withoutQuery)).replace(/^https?:\/\//, '');
  return text.length > MAX_RPC_DISPLAY_LENGTH ? `${text.slice(0, MAX_RPC_DISPLAY_LENGTH - 1)}…` : text;
}

export function sanitizeUrl<Url extends Text>(url: Url): Url {
  return url?.replace(/\/$/, '') as Url;
}

export function compareSanitizedUrl(left: Text, right: Text): boolean {
  return sanitizeUrl(left) === sanitizeUrl(right);
}

function showParts<Url extends Text>(url: Url, getEnd: (parts: URL) => string): Url {
  if (!url) return url;
  try {
    const parts = new URL(url);
    return `${parts.host}${parts.pathname === '/' ? '' : parts.pathname}${getEnd(parts)}` as Url;
  } catch {
    return url;
  }
}
