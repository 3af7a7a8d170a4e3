import { PROJECT_ID_PLACEHOLDER } from '@nembra/network-controller';
import { NODARA_PROJECT_ID } from '~/constants/network';

export const MAX_RPC_DISPLAY_LENGTH = 36;

type Text = string | null | undefined;

/** Without the last segment of the path, where keys sit. */
export function hideKeyFromUrl<Url extends Text>(url: Url): Url {
  if (!url?.includes('/')) return url;
  const [, scheme, rest] = /^(https?:\/\/)(.*)$/.exec(url) ?? [];
  const hidden = scheme ? `${scheme}${rest?.replace(/\/[^/]*$/, '')}` : url.slice(0, url.lastIndexOf('/'));
  return hidden as Url;
}

/** Host, path, query and fragment. */
export function hideProtocolFromUrl<Url extends Text>(url: Url): Url {
  return showParts(url, ({ search, hash }) => `${search}${hash}`);
}

/** Host and path. */
export function stripProtocol<Url extends Text>(url: Url): Url {
  return showParts(url, () => '');
}

/** A node provider's URL without its end that holds the project's key. */
export function stripKeyFromNodaraUrl<Url extends Text>(url: Url): Url {
  const ending = [PROJECT_ID_PLACEHOLDER, NODARA_PROJECT_ID]
    .map((key) => `/v3/${key}`)
    .find((end) => url?.endsWith(end));
  return (ending ? url?.replace(ending, '') : url) as Url;
}

/** What a list row shows: no scheme, no key, and no longer than fits. */
export function formatRpcUrlForDisplay(url: string): string {
  // Some nodes take the key in the query, and a slash at the end would be cut in place of the key before it.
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
