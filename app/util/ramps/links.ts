import { safeToChecksumAddress, toEvmCaipChainId, toHex } from '@nembra/primitives';
import { NATIVE_ADDRESS } from '~/constants/on-ramp';

/** What somebody wants to buy or sell. */
export type RampIntent = { /** CAIP-19. */ assetId?: string; amount?: number | string; currency?: string };
type IntentFields = RampIntent & { address?: string; chainId?: string };

/** The words of the path and the query of what follows a link's action. */
export function getRedirectPathsAndParams(remainder: string): [paths: string[], params?: Record<string, string>] {
  try {
    const { host, pathname, search, searchParams } = new URL(`dummy:${remainder}`);
    const paths = `${host}${pathname}`.split('/').filter(Boolean);
    return search ? [paths, Object.fromEntries(searchParams)] : [paths];
  } catch {
    return [[]];
  }
}

/** Fails for a chain id that is no number. A coin is "slip44:." until the list of tokens tells its number. */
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
