import type { Asset } from '@nembra/chain-moxel';
import { type CaipAssetType, getNativeAssetForChainId, isStellarAddress, XlmScope } from '@nembra/primitives';

export const scope = XlmScope.Pubnet;
const { assetId, ...description } = getNativeAssetForChainId(scope);
export const coin: Asset = { id: assetId, ...description };

/** A token on Stellar: a code that its issuer has chosen, and the issuer's address. */
export type Token = { code: string; issuer: string };

const PREFIX = `${scope}/asset:` as const;

export const toTokenId = ({ code, issuer }: Token): CaipAssetType => `${PREFIX}${code}-${issuer}`;

/** Undefined for the coin. Throws for an id that is not an asset of this network. */
export function readTokenId(id: string): Token | undefined {
  if (id === coin.id) return undefined;
  const [, code, issuer] =
    /^([a-z\d]{1,12})-([A-Z2-7]{56})$/i.exec(id.startsWith(PREFIX) ? id.slice(PREFIX.length) : '') ?? [];
  if (!code || !issuer || !isStellarAddress(issuer)) throw new Error('This is no asset of Stellar');
  return { code, issuer };
}

/** Every asset has the same number of decimals as the coin. The code does not identify the issuer. */
export const toAsset = (token: Token | undefined): Asset =>
  token ? { id: toTokenId(token), symbol: token.code, name: token.code, decimals: coin.decimals } : coin;
