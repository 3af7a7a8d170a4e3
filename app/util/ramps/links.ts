import { safeToChecksumAddress, toEvmCaipChainId, toHex } from '@nembra/primitives';
import { NATIVE_ADDRESS } from '~/constants/on-ramp';

/** What the user wants to buy or sell, as given by a link. */
export type RampIntent = { /** CAIP-19. */ assetId?: string; amount?: number | string; currency?: string };
type IntentFields = RampIntent & { address?: string; chainId?: string };

/** Splits the part of a link after its action into path segments and query parameters. */
export function getRedirectPathsAndParams(remainder: string): [paths: string[], params?: Record<string, string>] {
  try {
    const { host, pathname, search, searchParams } = new URL(`dummy:${remainder}`);
    const paths = `${host}${pathname}`.split('/').filter(Boolean);
    return search ? [paths, Object.fromEntries(searchParams)] : [paths];
  } catch {
    return [[]];
  }
}

/**
 * Throws for a chain id that is not a number. A native coin gets the placeholder "slip44:.", until the list of tokens
 * gives its number.
 */
export function parseRampIntent({ address, chainId, assetId, ...rest }: IntentFields): RampIntent | undefined {
  if (![address, chainId, assetId, rest.amount, rest.currency].some(Boolean)) return undefined;
  const intent = { assetId: assetId || toAssetId(chainId || '1', address), ...rest };
  return Object.fromEntries(Object.entries(intent).filter(([, value]) => value !== undefined));
}

function toAssetId(chainId: string, address: string | undefined): string | undefined {
  const chain = toEvmCaipChainId(toHex(chainId));
  if (!address || address === NATIVE_ADDRESS) return `${chain}/slip44:.`;
  const token = safeToChecksumAddress(address);
  return token && `${chain}/erc20:${token}`;
}
