import {
  type ActivityTokenAmount,
  applyDisplaySign,
  type ChainRates,
  type Formatters,
  formatTokenDisplayAmount,
  getActivityTokenAddress,
  getDisplaySignPrefix,
  getHumanReadableTokenAmount,
} from '@nembra/activity-formatting';
import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import {
  entriesOf,
  getChainIdOfAsset,
  getHexEvmChainId,
  type Hex,
  isNonEvmChainId,
  NATIVE_ASSETS,
} from '@nembra/primitives';
import { POLYGON_PUSD_ADDRESS } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { useHideFiatForTestnet } from '~/hooks/useHideFiatForTestnet';
import { locale, strings } from '~/locales/i18n';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import {
  selectConversionRateByChainId,
  selectConversionRateBySymbol,
  selectCurrentCurrency,
} from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectContractExchangeRatesByChainId } from '~/selectors/tokenRatesController';
import type { RootState } from '~/store/types';
import { formatAmount, formatSum } from '~/util/amounts';
import { useFormatters } from '~/util/intl';

export type ActivityAmounts = ReturnType<typeof useActivityAmounts>;

type Amount = Omit<ActivityTokenAmount, 'direction'>;

/** The rates of non-EVM chains, in the format of the EVM rates. */
const selectRatesOfOtherChains = createSelector([selectAssetsPrice], (prices): Record<string, ChainRates> => {
  const chains: Record<string, ChainRates> = {};
  for (const [chainId, { assetId: coin }] of Object.entries(NATIVE_ASSETS)) {
    const coinPrice = isNonEvmChainId(chainId) ? prices[coin]?.price : undefined;
    if (!coinPrice) continue;
    const tokens = entriesOf(prices).filter(([assetId]) => assetId !== coin && getChainIdOfAsset(assetId) === chainId);
    const marketData = tokens.map(([assetId, { price }]) => [
      getActivityTokenAddress({ assetId }),
      { price: price / coinPrice },
    ]);
    chains[chainId] = { conversionRate: coinPrice, marketData: Object.fromEntries(marketData) };
  }
  return chains;
});

/**
 * The token rates of an EVM chain. kUSD counts as one dollar while its price is not known, and the dollar in which
 * predictions are paid always does, as on their own screens.
 */
const selectTokenRates = createSelector(
  [
    selectContractExchangeRatesByChainId,
    selectConversionRateByChainId,
    (state: RootState) => selectConversionRateBySymbol(state, 'usd'),
    (_state: RootState, chainId: Hex) => chainId,
  ],
  (marketData, coinRate, dollarRate, chainId): ChainRates['marketData'] => {
    const kusd = KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId];
    const dollars = [
      kusd && !marketData[kusd]?.price ? kusd : undefined,
      chainId === PREDICT_BALANCE_CHAIN_ID ? POLYGON_PUSD_ADDRESS : undefined,
    ].filter((address) => address !== undefined);
    if (!coinRate || dollars.length === 0) return marketData;
    const price = dollarRate / coinRate;
    return { ...marketData, ...Object.fromEntries(dollars.map((address) => [address, { price }])) };
  },
);

/**
 * Prices on a chain, and functions that format amounts on it. `isMaskable` amounts are hidden while balances are
 * hidden.
 */
export function useActivityAmounts(chainId: string, { isMaskable = true } = {}) {
  const hexChainId = getHexEvmChainId(chainId) ?? '0x0';
  const formatters = useFormatters();
  const currency = useSelector(selectCurrentCurrency);
  const isHidden = useSelector(selectPrivacyMode) && isMaskable;
  const isWorthless = useHideFiatForTestnet(hexChainId);
  const conversionRate = useSelector((state: RootState) => selectConversionRateByChainId(state, hexChainId));
  const marketData = useSelector((state: RootState) => selectTokenRates(state, hexChainId));
  const otherRates = useSelector((state: RootState) => selectRatesOfOtherChains(state)[chainId]);
  const rates: ChainRates = otherRates ?? (isWorthless ? {} : { conversionRate, marketData });

  return {
    rates,
    isHidden,

    formatToken: (token: Amount | undefined, sign = '') => formatActivityToken(token, { formatters, isHidden, sign }),

    /** Formats a fee with the same digits as the confirmation. */
    formatFee(fee: Amount): string | undefined {
      const amount = getHumanReadableTokenAmount(fee);
      if (amount === undefined) return undefined;
      if (isHidden) return maskOf(SensitiveTextLength.Short);
      return `${formatAmount(locale, new BigNumber(amount))} ${fee.symbol ?? ''}`.trimEnd();
    },

    formatSum(token: Amount): string | undefined {
      const amount = getHumanReadableTokenAmount(token);
      if (amount === undefined) return undefined;
      if (isHidden) return maskOf(SensitiveTextLength.Short);
      return `${formatSum(locale, new BigNumber(amount))} ${token.symbol ?? ''}`.trimEnd();
    },

    formatFiat(value: number | undefined, sign = ''): string | undefined {
      const text = value === undefined ? '' : formatters.formatCurrencyWithMinThreshold(value, currency);
      if (!text) return undefined;
      return isHidden ? maskOf(SensitiveTextLength.Short) : applyDisplaySign(text, sign);
    },
  };
}

/** For example "0.25 ETH" or "Unlimited USDC". Undefined if the token's decimals are not known. */
export function formatActivityToken(
  token: Amount | undefined,
  { formatters, isHidden, sign = '' }: { formatters: Formatters; isHidden: boolean; sign?: string },
): string | undefined {
  if (token?.isUnlimitedApproval) return `${strings('confirm.unlimited')} ${token.symbol ?? ''}`.trimEnd();
  const amount = getHumanReadableTokenAmount(token);
  if (amount === undefined) return undefined;
  if (isHidden) return maskOf(SensitiveTextLength.Short);
  return applyDisplaySign(formatTokenDisplayAmount(formatters, amount, token?.symbol), Number(amount) ? sign : '');
}

export const signOf = ({ direction, isAwaited }: ActivityTokenAmount) =>
  isAwaited ? '' : getDisplaySignPrefix(direction, { showPlus: true });
