import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { TokenAvatar, type TokenAvatarProps } from '~/components/UI/Tokens';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';

/** The logo of a network's coin. Ethereum's is always that of ETH, whatever symbol the caller passes. */
export function NetworkAssetLogo({
  chainId,
  ticker,
  size,
}: {
  chainId: Hex;
  ticker: string;
  size?: TokenAvatarProps['size'];
}) {
  const name = chainId === CHAIN_IDS.MAINNET ? 'ETH' : ticker;
  return <TokenAvatar address={NATIVE_TOKEN_ADDRESS} chainId={chainId} name={name} size={size} hasBadge={false} />;
}
