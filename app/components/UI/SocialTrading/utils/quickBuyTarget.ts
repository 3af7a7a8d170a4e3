import { type CaipChainId, toAssetId, ZERO_ADDRESS } from '@nembra/primitives';
import type { Position } from '@nembra/social-controllers';
import { chainNameToId, isPerpPosition } from './positions';

/** SOL, as exchanges on its chain keep it. Whoever buys it gets the coin itself. */
const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';

type SpotAsset = Pick<Position, 'chain' | 'tokenAddress' | 'tokenSymbol' | 'tokenName'>;

/** What to buy to hold the same; nothing on a chain that the wallet does not trade. */
export function positionToQuickBuyTarget({
  chain: chainName,
  tokenAddress,
  tokenSymbol,
  tokenName,
}: SpotAsset): (Omit<SpotAsset, 'chain'> & { chain: CaipChainId }) | null {
  const chain = chainNameToId(chainName);
  // An asset id in the place of the address would name a chain of its own, and none at all the chain's coin.
  if (!chain || !tokenAddress || tokenAddress.includes('/') || !toAssetId(tokenAddress, chain)) return null;
  return { tokenAddress: tokenAddress === WRAPPED_SOL ? ZERO_ADDRESS : tokenAddress, tokenSymbol, tokenName, chain };
}

/** The token itself: a symbol can be anybody's. */
export function toPositionAssetId(position: Position) {
  const target = isPerpPosition(position) ? null : positionToQuickBuyTarget(position);
  return target ? toAssetId(target.tokenAddress, target.chain) : undefined;
}
