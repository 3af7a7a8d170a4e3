import type { AggregatedAsset } from '@nembra/asset-views';
import type { BridgeToken } from '@nembra/bridge-controller';
import { formatAddressToAssetId, formatChainIdToCaip, isNonEvmChainId, ZERO_ADDRESS } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { formatCurrency } from '~/util/swaps';

/** The selected account's assets on the given chains, most valuable first. The ids may be hex or CAIP-2. */
export function useTokensWithBalance({ chainIds }: { chainIds: readonly string[] | undefined }): BridgeToken[] {
  const assets = useSelector(selectAssetsBySelectedAccountGroup);
  const chains = chainIds?.map(formatChainIdToCaip).join();
  return useMemo(() => {
    const asked = new Set(chains?.split(','));
    return Object.values(assets)
      .flat()
      .filter(
        ({ chainId, isStaked, balance }) => !isStaked && Number(balance) > 0 && asked.has(formatChainIdToCaip(chainId)),
      )
      .map(toBridgeToken)
      .sort((left, right) => (right.tokenFiatAmount ?? 0) - (left.tokenFiatAmount ?? 0));
  }, [assets, chains]);
}

function toBridgeToken(asset: AggregatedAsset): BridgeToken {
  const { accountType, assetId, balance, chainId, decimals, fiat, image, isNative, name, symbol } = asset;
  const address = isNative && !isNonEvmChainId(chainId) ? ZERO_ADDRESS : assetId;
  const worth = fiat?.balance;
  return {
    address,
    assetId: formatAddressToAssetId(address, chainId),
    chainId,
    symbol,
    name,
    decimals,
    image,
    accountType,
    balance,
    balanceFiat: fiat && formatCurrency(fiat.balance, fiat.currency),
    tokenFiatAmount: worth,
    // Round off the error of the division, so that 100 dollars are converted to 0.04 ETH and not to 0.03999.
    currencyExchangeRate: worth === undefined ? undefined : Number((worth / Number(balance)).toPrecision(12)),
  };
}
