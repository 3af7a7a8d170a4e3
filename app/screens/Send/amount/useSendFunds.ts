import { formatAddressToAssetId, GWEI_DECIMALS, LEAST_GAS } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { useHideFiatForTestnet } from '~/hooks/useHideFiatForTestnet';
import { useAccountNativeBalance, useERC20TokenBalance, useNativeCurrency } from '~/screens/Confirmations';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import { useSendContext } from '../SendContext';
import { toTokenMinimalUnit } from '../transfer/amounts';
import { isNativeToken } from '../transfer/isNativeToken';
import { isCollectible } from '../transfer/prepareEVMTransaction';
import type { SendAsset } from '../types';
import type { Funds } from './readEntry';
import { useGasFeeEstimatesForSend } from './useGasFeeEstimatesForSend';
import { useIsNetworkGasSponsored } from './useIsNetworkGasSponsored';
import { useSendNetworkClientId } from './useSendNetworkClientId';

/** The sender's balance of an asset, read from the network: listed amounts may predate the last payment. */
export function useSendFunds(asset: SendAsset, decimals: number): Funds & { coinSymbol: string } {
  const { chainId = '0x0', fromAccount } = useSendContext();
  const isCoin = isNativeToken(asset);
  const isToken = !isCoin && !isCollectible(asset);
  const { address } = asset;

  const coin = useNativeCurrency(chainId);
  const coins = useAccountNativeBalance(chainId, fromAccount?.address);
  const coinsWei = coins.isKnown ? BigInt(coins.balanceWeiInHex) : undefined;
  const networkClientId = useSendNetworkClientId();
  const { tokenBalance } = useERC20TokenBalance(isToken ? address : undefined, fromAccount?.address, networkClientId);
  const listed = useSelector((state: RootState) => selectAssetByKey(state, { address, chainId })?.rawBalance);
  const tokens = isToken ? (tokenBalance ?? listed) : asset.ownedCount;
  const tokenUnits = tokens === undefined ? undefined : BigInt(tokens);

  const isFiatHidden = useHideFiatForTestnet(chainId);
  const tokenPrice = useSelector((state: RootState) => {
    const assetId = isToken && !isFiatHidden && formatAddressToAssetId(address, chainId);
    return assetId ? selectAssetsPrice(state)[assetId]?.price : undefined;
  });
  const tokenRate = tokenPrice ? new BigNumber(tokenPrice) : undefined;

  const { priceGwei = 0 } = useGasFeeEstimatesForSend();
  const isSponsored = useIsNetworkGasSponsored(chainId);
  const paidGwei = new BigNumber(isSponsored ? 0 : priceGwei).toFixed();

  return {
    decimals,
    isCoin,
    balance: isCoin ? coinsWei : tokenUnits,
    coinsWei,
    // Uses the lowest possible gas limit; the confirmation knows the real one.
    feeWei: LEAST_GAS * toTokenMinimalUnit(paidGwei, GWEI_DECIMALS),
    fiatRate: (isCoin ? coin.fiatRate : tokenRate)?.toFixed(),
    coinSymbol: coin.symbol,
  };
}
