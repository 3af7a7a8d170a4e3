import { fieldsOf, requireVornDecimals, requireVornObject, requireVornRawAmount, requireVornString } from '../fields';
import { invalidVornField } from '../VornApiError';

/** The wallet's balances according to the back end, for when the chain is not reachable. */
export type VornBalancesAnswer = {
  items: { assetId: string; symbol: string; status: string; balanceRaw: string | null; decimals: number | null }[];
};

export function parseVornBalances(answer: unknown): VornBalancesAnswer {
  const { items } = requireVornObject(answer, 'balances');
  if (!Array.isArray(items)) throw invalidVornField('balances items');
  return {
    items: items.map((item, index) => {
      const { required, optional } = fieldsOf(item, `balance ${index}`);
      return {
        assetId: required('assetId', requireVornString),
        symbol: required('symbol', requireVornString),
        status: required('status', requireVornString),
        balanceRaw: optional('balanceRaw', requireVornRawAmount) ?? null,
        decimals: optional('decimals', requireVornDecimals) ?? null,
      };
    }),
  };
}
