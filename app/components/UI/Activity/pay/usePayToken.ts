import { type ActivityTokenAmount, describeNativeAsset } from '@nembra/activity-formatting';
import { buildEvmCaip19AssetId, isNativeAddress, toEvmCaipChainId } from '@nembra/primitives';
import type { NembraPay } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectTickerByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

/**
 * The token that was used to pay, or in which a withdrawal was paid out. Undefined if its name is not known, or for a
 * card payment.
 */
export function usePayToken({
  chainId = '0x1',
  fiat,
  isPostQuote = false,
  tokenAddress,
}: NembraPay = {}): ActivityTokenAmount | undefined {
  const coin = useSelector((state: RootState) => selectTickerByChainId(state, chainId));
  const assetId = buildEvmCaip19AssetId(tokenAddress ?? '0x', chainId);
  const token = useSelector(selectAssetsInfo)[assetId];
  if (!tokenAddress || fiat?.orderId) return undefined;
  const direction = isPostQuote ? 'in' : 'out';
  if (isNativeAddress(tokenAddress)) return { direction, ...describeNativeAsset(toEvmCaipChainId(chainId), coin) };
  return token?.symbol ? { direction, assetId, symbol: token.symbol } : undefined;
}
