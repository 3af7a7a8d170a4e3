import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { EngineHolder } from '~/core/Engine/holder';

/** The shares of the money account that are worth this many dollars now. The card is allowed to take shares. */
export async function toMoneyAccountShares(dollars: string): Promise<string> {
  const { rate } = await EngineHolder.context.MoneyAccountBalanceService.getExchangeRate({ staleTime: 0 });
  // Round down, so that the card can never spend more than the limit. The minimum of 1 guards against a node that
  // reports a rate near zero, which would approve far too many shares.
  const worth = BigNumber.max(new BigNumber(rate).shiftedBy(-KUSD_DECIMALS), 1);
  return new BigNumber(dollars).div(worth).decimalPlaces(KUSD_DECIMALS, BigNumber.ROUND_DOWN).toFixed();
}
