import { isTerminalOrderStatus } from '@nembra/ramps-controller';
import { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, formatFiat } from '~/util/amounts';
import type { OrderFacts } from './orderFacts';

/** The exact amount of crypto, with its symbol. */
export const writeCrypto = ({ cryptoAmount }: Pick<OrderFacts, 'cryptoAmount'>): string | undefined =>
  cryptoAmount && formatAmountMaxPrecision(locale, cryptoAmount);

export const writeMoney = (amount: BigNumber | undefined, { currency }: Pick<OrderFacts, 'currency'>) =>
  amount && formatFiat(amount, currency, 2);

/** The amount without fees, and the price of one unit. */
export function getPrice({ cryptoAmount, fees = new BigNumber(0), fiatAmount, isSale }: OrderFacts) {
  if (!fiatAmount || !cryptoAmount) return undefined;
  const worth = isSale ? fiatAmount.plus(fees) : fiatAmount.minus(fees);
  return worth.gt(0) ? { worth, ofOne: worth.div(cryptoAmount) } : undefined;
}

export function getOrderTitle({ isSale, status }: Pick<OrderFacts, 'isSale' | 'status'>): string {
  const direction = isSale ? 'sell' : 'buy';
  if (status === 'COMPLETED') return strings(`ramps_order_details.title.${direction}.done`);
  return strings(`ramps_order_details.title.${direction}.${isTerminalOrderStatus(status) ? 'ended' : 'under_way'}`);
}
