/*
 * Picks the picture for a fee token: the network's logo for its coin, or else the token's avatar,
 * both without a badge.
 */
import type { Hex } from '@nembra/primitives';
import { TokenAvatar } from '~/components/UI/Tokens';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { useNativeCurrencySymbol } from '../amounts/useNativeCurrency';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { NetworkAssetLogo } from './NetworkAssetLogo';

export const GasFeeTokenIconSize = { Sm: 'sm', Md: 'md' } as const;
/**
 * Shares its name with the constant, so one import gives both the values and their type.
 */
export type GasFeeTokenIconSize = (typeof GasFeeTokenIconSize)[keyof typeof GasFeeTokenIconSize];

const AVATAR_SIZES = { sm: 'xs', md: 'lg' } as const;

/** The icon of a fee token: small beside text, large in a list. */
export function GasFeeTokenIcon({
  tokenAddress,
  symbol,
  size = GasFeeTokenIconSize.Md,
}: {
  tokenAddress: Hex;
  symbol: string;
  size?: GasFeeTokenIconSize;
}) {
  // The chain id falls back to Ethereum mainnet while there is no transaction.
  const chainId = useTransactionMetadataRequest()?.chainId ?? '0x1';
  const { nativeCurrencySymbol } = useNativeCurrencySymbol(chainId);
  // The coin's ticker comes from the chain, so `symbol` matters just for tokens.
  if (tokenAddress === NATIVE_TOKEN_ADDRESS) {
    return <NetworkAssetLogo chainId={chainId} ticker={nativeCurrencySymbol} size={AVATAR_SIZES[size]} />;
  }
  return (
    <TokenAvatar address={tokenAddress} chainId={chainId} name={symbol} size={AVATAR_SIZES[size]} hasBadge={false} />
  );
}
