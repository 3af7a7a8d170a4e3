import { type AggregatedAsset, isTronSpecialAsset } from '@nembra/asset-views';
import type { LendingMarket } from '@nembra/earn-controller';
import {
  formatAddressToAssetId,
  formatChainIdToDec,
  fromTokenMinimalUnitString,
  isSameHex,
  toHex,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import { lendingPools } from '~/constants/earn';
import {
  selectAssetsBySelectedAccountGroup,
  selectStakedAssets,
  selectTronResourcesBySelectedAccountGroup,
} from '~/selectors/assets/assetList';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import { pooledStakingSelectors, selectLendingMarkets, selectLendingPositions } from '~/selectors/earnController';
import { selectStablecoinLendingEnabledFlag, selectTrxStakingEnabled } from '~/selectors/featureFlagController/earn';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { assetToToken } from '~/util/assets';
import { isStakeableToken } from './isStakeableToken';
import { EARN_EXPERIENCES, type EarnExperience, type EarnToken } from './types';

type Prices = ReturnType<typeof selectAssetsPrice>;

/** Tokens with which the selected account can earn, and those already earning. */
export const selectEarnTokens = createSelector(
  [
    selectAssetsBySelectedAccountGroup,
    selectStakedAssets,
    selectTronResourcesBySelectedAccountGroup,
    selectAssetsPrice,
    pooledStakingSelectors.selectPooledStakingPerChain,
    selectLendingMarkets,
    selectLendingPositions,
    selectStablecoinLendingEnabledFlag,
    selectTrxStakingEnabled,
    // The Moxel of Tron stops while basic functionality is off.
    selectBasicFunctionalityEnabled,
  ],
  (chains, staked, tron, prices, pools, markets, positions, canLend, canStakeTrx, isTronRunning): EarnToken[] => {
    const assets = Object.values(chains)
      .flat()
      .filter(({ assetId }) => !isTronSpecialAsset(assetId));

    const stake = (asset: AggregatedAsset): EarnToken[] => {
      const token = assetToToken(asset);
      if (!isStakeableToken(token, isTronRunning)) return [];
      const experience: EarnExperience = token.isETH
        ? {
            type: EARN_EXPERIENCES.POOLED_STAKING,
            apr: pools[formatChainIdToDec(asset.chainId)]?.vaultApyAverages?.oneWeek,
          }
        : { type: EARN_EXPERIENCES.TRX_STAKING, isClosed: !canStakeTrx };
      return [toEarnToken(asset, experience, prices)];
    };
    const trx = assets.find(({ assetId }) => assetId.startsWith('tron:') && assetId.endsWith('/slip44:195'));
    const stakedTrx = trx && tron.totalStakedTrx > 0 ? [withBalance(trx, String(tron.totalStakedTrx))] : [];

    const lend = (market: LendingMarket): EarnToken[] => {
      const chainId = toHex(market.chainId);
      const experience = { type: EARN_EXPERIENCES.STABLECOIN_LENDING, apr: String(market.netSupplyRate), market };
      const find = (address: string) => chains[chainId]?.find((asset) => isSameHex(asset.address, address));
      const underlying = find(market.underlying.address);
      const position = positions?.find(({ marketId, chainId: at }) => marketId === market.id && at === market.chainId);
      const receipt =
        find(market.outputToken.address) ??
        (underlying && position && toReceipt({ underlying, market, amount: position.assets }));
      // An account that has lent all of a token may have no entry for the token itself.
      const priced = underlying ?? (receipt && { ...receipt, assetId: market.underlying.address });
      return [
        ...(canLend && underlying ? [toEarnToken(underlying, experience, prices)] : []),
        ...(receipt ? [{ ...toEarnToken(receipt, experience, prices, priced), isReceipt: true }] : []),
      ];
    };

    return [
      ...assets.flatMap(stake),
      ...[...staked.map(({ stakedAsset }) => stakedAsset), ...stakedTrx].flatMap((asset) =>
        stake(asset).map((token) => ({ ...token, isReceipt: true })),
      ),
      ...markets.filter(isKnownMarket).flatMap(lend),
    ];
  },
);

/** Accepts only pools that the build names: the service that lists the markets could return any contract. */
function isKnownMarket({ chainId, protocol, address, underlying }: LendingMarket): boolean {
  return lendingPools.some(
    (place) =>
      place.chainId === chainId &&
      place.protocol === protocol &&
      isSameHex(place.pool, address) &&
      place.tokens.some((token) => isSameHex(token, underlying.address)),
  );
}

function toReceipt({
  underlying,
  market,
  amount,
}: {
  underlying: AggregatedAsset;
  market: LendingMarket;
  amount: string;
}): AggregatedAsset {
  const { address } = market.outputToken;
  const balance = fromTokenMinimalUnitString(amount, underlying.decimals);
  return { ...underlying, address, assetId: address, name: market.name, balance, rawBalance: toHex(amount) };
}

function withBalance(coin: AggregatedAsset, balance: string): AggregatedAsset {
  const [whole = '0', fraction = ''] = balance.split('.');
  const rawBalance = toHex(`${whole}${fraction.padEnd(coin.decimals, '0').slice(0, coin.decimals)}`);
  return { ...coin, balance, rawBalance, isStaked: true };
}

/** Values the asset at the price of `priced`, because a receipt token may have no price of its own. */
function toEarnToken(asset: AggregatedAsset, experience: EarnExperience, prices: Prices, priced = asset): EarnToken {
  const assetId = formatAddressToAssetId(priced.assetId, priced.chainId);
  const { price = 0, usdPrice = 0 } = (assetId && prices[assetId]) || {};
  const balanceFiatNumber = Number(asset.balance) * price;
  const token = assetToToken({ ...asset, fiat: priced.fiat && { ...priced.fiat, balance: balanceFiatNumber } });
  return {
    ...token,
    chainId: asset.chainId,
    ticker: asset.symbol,
    balanceMinimalUnit: BigInt(asset.rawBalance).toString(),
    balanceFormatted: `${token.balance} ${asset.symbol}`,
    balanceFiatNumber,
    tokenFiatRate: price,
    tokenUsdExchangeRate: usdPrice,
    experience,
    isReceipt: false,
  };
}
