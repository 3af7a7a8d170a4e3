import { type CaipChainId, toAssetId, ZERO_ADDRESS } from '@nembra/primitives';
import type { Position } from '@nembra/social-controllers';
import { chainNameToId, isPerpPosition } from './positions';

/** Wrapped SOL, which exchanges on Solana use. The user buys the native coin instead. */
const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';

type SpotAsset = Pick<Position, 'chain' | 'tokenAddress' | 'tokenSymbol' | 'tokenName'>;

/** The token to buy for the same holding. Null on a chain that the wallet does not trade. */
export function positionToQuickBuyTarget({
  chain: chainName,
  tokenAddress,
  tokenSymbol,
  tokenName,
}: SpotAsset): (Omit<SpotAsset, 'chain'> & { chain: CaipChainId }) | null {
  const chain = chainNameToId(chainName);
  // An asset id in place of an address could name another chain, and a missing address would mean the chain's native
  // coin.
  if (!chain || !tokenAddress || tokenAddress.includes('/') || !toAssetId(tokenAddress, chain)) return null;
  return { tokenAddress: tokenAddress === WRAPPED_SOL ? ZERO_ADDRESS : tokenAddress, tokenSymbol, tokenName, chain };
}

/** Identifies the token by its address, because any token can use its symbol. */
export function toPositionAssetId(position: Position) {
  const target = isPerpPosition(position) ? null : positionToQuickBuyTarget(position);
  return target ? toAssetId(target.tokenAddress, target.chain) : undefined;
}
