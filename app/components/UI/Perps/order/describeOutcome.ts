import type { PerpsPosition } from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { describeCoins } from '../orders/describeCoins';
import { sideWord } from '../trading/sideWord';
import type { ReckonedOrder } from './reckonOrder';

/**
 * Describes the order's effect on a position on the other side, such as "This closes your short.". Empty without one.
 */
export function describeOutcome({ outcome, position }: Pick<ReckonedOrder, 'outcome'> & { position?: PerpsPosition }) {
  if (!outcome || !position || outcome.change === 'opens' || outcome.change === 'grows') return '';
  const isLong = Number(position.size) > 0;
  const size = describeCoins(String(outcome.size), position.symbol);
  const sentences = {
    shrinks: () => strings('perps.order.outcome_shrinks', { side: sideWord(isLong), size }),
    closes: () => strings('perps.order.outcome_closes', { side: sideWord(isLong) }),
    turns: () => strings('perps.order.outcome_turns', { from: sideWord(isLong), to: sideWord(!isLong), size }),
  };
  const text = sentences[outcome.change]();
  return outcome.change === 'shrinks' ? text : [text, describeLostExits(position)].filter(Boolean).join(' ');
}

/** Warns that the exchange cancels a position's take profit and stop loss when the position is closed or flipped. */
export const describeLostExits = ({ takeProfitCount, stopLossCount }: PerpsPosition): string =>
  takeProfitCount + stopLossCount > 0 ? strings('perps.order.exits_end') : '';
