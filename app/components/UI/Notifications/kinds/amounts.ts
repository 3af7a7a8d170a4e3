/*
 * Turns token amounts in minimal units into text with a symbol or a dollar value. The dollar value
 * is the unrounded whole amount times the price of one token, so rounding for display does not
 * affect it.
 */
import type { NotificationToken } from '@nembra/notification-services-controller';
import { formatTokenQuantity, fromTokenMinimalUnitString } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatFiat } from '~/util/amounts';

type Amount = Pick<NotificationToken, 'amount' | 'decimals'>;

/**
 * For example, an amount of "1500000" with 6 decimals stands for 1.5.
 */
const toWhole = ({ amount, decimals }: Amount) => fromTokenMinimalUnitString(amount, Number(decimals));

/** Rounded down, as in all lists of the wallet. */
export const getTokenAmount = (token: Amount & { symbol: string }): string =>
  `${formatTokenQuantity(toWhole(token), locale)} ${token.symbol}`;

/** Undefined without a price. */
export const getTokenUSDAmount = (token: Amount & { usd?: string }): string | undefined =>
  token.usd ? formatDollars(new BigNumber(toWhole(token)).times(token.usd)) : undefined;

export const formatDollars = (dollars: BigNumber.Value): string => formatFiat(new BigNumber(dollars), 'usd');
