import type { BridgeToken } from '@nembra/bridge-controller';
import { type CardFundingToken, FundingStatus } from '@nembra/card-controller';
import { formatTokenQuantity, getHexEvmChainId, isSameAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { useMoneyShareWorth } from '~/hooks/useMoneyShareWorth';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { locale, strings } from '~/locales/i18n';
import { selectConversionRateBySymbol, selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { formatFiat } from '~/util/amounts';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { getAssetBalanceKey } from '../util/fundingTokens';

export type CardAssetBalance = {
  asset: { token: CardFundingToken; chainId: string; balance: string; balanceFiat: string };
  /** In the user's currency. Empty if there is no price. */
  balanceFiat: string;
  balanceFormatted: string;
  rawFiatNumber: number | undefined;
  rawTokenBalance: number;
  /** True if the balance could not be read, which does not mean that it is zero. */
  isUnknown: boolean;
};

const DIGITS = 6;

/**
 * Returns the remaining amount of each token, by `getAssetBalanceKey`. For a token that the card spends, that is what
 * it may still spend.
 */
export function useCardAssetBalances(tokens: readonly CardFundingToken[]): ReadonlyMap<string, CardAssetBalance> {
  const chainIds = useMemo(() => [...new Set(tokens.map(({ caipChainId }) => caipChainId))], [tokens]);
  const holdings = useTokensWithBalance({ chainIds });
  const currency = useSelector(selectCurrentCurrency);
  const dollarRate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));
  const moneyShares = useMoneyShares(tokens);
  const shareWorth = useMoneyShareWorth({ isNeeded: tokens.some((token) => token.isMoneyAccountEntry) })?.toNumber();
  return useMemo(() => {
    const entries = tokens
      .filter(({ caipChainId }) => caipChainId)
      .map((token) => {
        const chainId = getHexEvmChainId(token.caipChainId) ?? token.caipChainId;
        const holding = holdings.find((one) => isHoldingOf(one, token, chainId));
        const held = token.isMoneyAccountEntry ? moneyShares : (holding?.balance ?? '0');
        const balance = isOffered(token) ? held : token.spendableBalance;
        const dollars = token.isMoneyAccountEntry ? shareWorth : token.assumeUsdParity ? 1 : undefined;
        const rate = holding?.currencyExchangeRate ?? (dollars && dollarRate ? dollars * dollarRate : undefined);
        return [getAssetBalanceKey(token), describe({ token, chainId, balance, rate, currency })] as const;
      });
    return new Map(entries);
  }, [tokens, holdings, moneyShares, shareWorth, currency, dollarRate]);
}

const isOffered = ({ fundingStatus }: CardFundingToken) => fundingStatus === FundingStatus.NotEnabled;

/** Returns the money account's shares, because that account is not among those whose tokens the wallet lists. */
function useMoneyShares(tokens: readonly CardFundingToken[]): string {
  const owner = tokens.find((token) => token.isMoneyAccountEntry && isOffered(token))?.walletAddress;
  const { data } = useQuery<{ balance: string }>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.GET_VKUSD_BALANCE, owner],
    enabled: Boolean(owner),
  });
  return data ? new BigNumber(data.balance).shiftedBy(-KUSD_DECIMALS).toFixed() : '';
}

function describe({
  token,
  chainId,
  balance,
  rate,
  currency,
}: {
  token: CardFundingToken;
  chainId: string;
  balance: string;
  rate: number | undefined;
  currency: string;
}): CardAssetBalance {
  const isUnknown = balance === '';
  const amount = new BigNumber(balance || 0);
  const worth = isUnknown || rate === undefined ? undefined : amount.times(rate);
  const balanceFiat = worth ? formatFiat(worth, currency.toUpperCase(), 2) : '';
  return {
    asset: { token, chainId, balance, balanceFiat },
    balanceFiat,
    balanceFormatted: isUnknown
      ? strings('card.unknown_balance')
      : `${formatTokenQuantity(balance, locale, DIGITS)} ${token.symbol}`,
    rawFiatNumber: worth?.toNumber(),
    rawTokenBalance: amount.toNumber(),
    isUnknown,
  };
}

/** The wallet identifies Solana tokens by their asset id. */
const isHoldingOf = ({ address, chainId }: BridgeToken, token: CardFundingToken, ofChain: string) =>
  chainId === ofChain &&
  (isSameAddress(address, token.address) || address === `${token.caipChainId}/token:${token.address}`);
