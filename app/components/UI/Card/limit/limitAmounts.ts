import type { CardFundingToken } from '@nembra/card-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { KUSD_TOKEN } from '~/constants/kusd';
import { locale } from '~/locales/i18n';
import { moneyFormatUsd } from '~/util/money';

type LimitedToken = Pick<CardFundingToken, 'decimals' | 'isMoneyAccountEntry' | 'symbol'>;

/** What the user types a limit in: dollars for the money account, because nobody knows the token of its shares. */
export const getLimitUnit = ({ decimals = 0, isMoneyAccountEntry, symbol }: LimitedToken) =>
  isMoneyAccountEntry ? { decimals: 2, symbol: 'USD' } : { decimals, symbol };

export const formatLimit = (amount: string, { decimals, isMoneyAccountEntry, symbol }: LimitedToken): string =>
  isMoneyAccountEntry
    ? moneyFormatUsd(new BigNumber(amount))
    : `${formatTokenQuantity(amount, locale, decimals)} ${symbol}`;

/** The symbol of what the card takes. The money account holds kUSD, in shares. */
export const getLimitedSymbol = ({ isMoneyAccountEntry, symbol }: LimitedToken): string =>
  isMoneyAccountEntry ? KUSD_TOKEN.symbol : symbol;
