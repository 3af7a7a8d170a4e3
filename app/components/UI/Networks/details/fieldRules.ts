import { PROJECT_ID_PLACEHOLDER } from '@nembra/network-controller';
import { type Hex, isSafeChainId, toHex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { compareSanitizedUrl, isPrivateConnection } from '~/util/networks';
import { isValidASCIIURL, toPunycodeURL } from '~/util/punycode';

/** Converts a typed chain id (decimal, or hex after "0x") to hex. */
export function parseChainId(typed: string): Hex | undefined {
  return /^(0x[\da-fA-F]+|\d+)$/.test(typed) && isSafeChainId(typed) ? toHex(typed) : undefined;
}

/** The error in a typed endpoint address, if any. */
export function findRpcUrlFault(url: string, otherUrls: readonly string[]): string | undefined {
  const parsed = parseWebUrl(url);
  // The placeholder is only filled in for the node provider's own endpoints.
  if (!parsed || url.includes(PROJECT_ID_PLACEHOLDER)) return strings('app_settings.invalid_rpc_url');
  // Without encryption, anybody between the phone and the server could change balances and fees.
  if (parsed.protocol === 'http:' && !isPrivateConnection(parsed.hostname))
    return strings('app_settings.invalid_rpc_prefix');
  if (!isValidASCIIURL(url)) return `${strings('networks.network_rpc_url_warning_punycode')}\n${toPunycodeURL(url)}`;
  if (otherUrls.some((other) => compareSanitizedUrl(other.toLowerCase(), url.toLowerCase()))) {
    return strings('app_settings.url_already_listed');
  }
  return undefined;
}

export function findExplorerUrlFault(url: string, otherUrls: readonly string[]): string | undefined {
  if (!parseWebUrl(url)) return strings('app_settings.invalid_block_explorer_url');
  return otherUrls.includes(url) ? strings('app_settings.url_already_listed') : undefined;
}

function parseWebUrl(text: string): URL | undefined {
  try {
    return /^https?:\/\/\S+$/i.test(text) ? new URL(text) : undefined;
  } catch {
    return undefined;
  }
}
