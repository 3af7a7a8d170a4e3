import type { Asset } from '@nembra/chain-moxel';
import { type CaipAssetType, getNativeAssetForChainId, isStellarAddress, XlmScope } from '@nembra/primitives';

export const scope = XlmScope.Pubnet;
const { assetId, ...description } = getNativeAssetForChainId(scope);
export const coin: Asset = { id: assetId, ...description };

/** What Stellar calls a token: a code of its issuer's choosing, and who that is. */
export type Token = { code: string; issuer: string };

const PREFIX = `${scope}/asset:` as const;

export const toTokenId = ({ code, issuer }: Token): CaipAssetType => `${PREFIX}${code}-${issuer}`;

/** Nothing for the coin. Fails for what is no asset of this network. */
export function readTokenId(id: string): Token | undefined {
  if (id === coin.id) return undefined;
  const [, code, issuer] =
    /^([a-z\d]{1,12})-([A-Z2-7]{56})$/i.exec(id.startsWith(PREFIX) ? id.slice(PREFIX.length) : '') ?? [];
  if (!code || !issuer || !isStellarAddress(issuer)) throw new Error('This is no asset of Stellar');
  return { code, issuer };
}

/** Every asset of the network has as many decimals as the coin. A code says nothing of who issued it. */
export const toAsset = (token: Token | undefined): Asset =>
  token ? { id: toTokenId(token), symbol: token.code, name: token.code, decimals: coin.decimals } : coin;
