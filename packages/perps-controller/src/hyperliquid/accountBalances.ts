import type { SpotClearinghouseStateResponse } from '@nktkas/hyperliquid';
import { BigNumber } from 'bignumber.js';
import { USDC_SYMBOL } from '../constants/hyperLiquidConfig';
import type { DecimalText, PerpsAccountState } from '../types/records';

/** Merges the account states of all DEXs, by name; '' becomes "main". */
export function aggregateAccountStates({
  states,
  spotState,
  foldsSpot,
}: {
  states: ReadonlyMap<string, PerpsAccountState>;
  spotState: Pick<SpotClearinghouseStateResponse, 'balances'> | undefined;
  foldsSpot: boolean;
}): PerpsAccountState {
  const all = [...states.values()];
  const total = (read: (state: PerpsAccountState) => DecimalText) => BigNumber.sum(0, ...all.map(read)).toFixed();
  const aggregated: PerpsAccountState = {
    ...all[0],
    spendableBalance: total((state) => state.spendableBalance),
    withdrawableBalance: total((state) => state.withdrawableBalance),
    totalBalance: total((state) => state.totalBalance),
    marginUsed: total((state) => state.marginUsed),
    unrealizedPnl: total((state) => state.unrealizedPnl),
    returnOnEquity: calculateWeightedReturnOnEquity(all),
    subAccountBreakdown: Object.fromEntries(
      [...states].map(([dex, { spendableBalance, withdrawableBalance, totalBalance }]) => [
        dex || 'main',
        { spendableBalance, withdrawableBalance, totalBalance },
      ]),
    ),
  };
  return addSpotBalanceToAccountState(aggregated, spotState, foldsSpot);
}

/** In percent, weighted by each DEX's margin. */
export function calculateWeightedReturnOnEquity(
  accounts: readonly Pick<PerpsAccountState, 'unrealizedPnl' | 'returnOnEquity'>[],
): DecimalText {
  let [profit, margin] = [0, 0];
  for (const { unrealizedPnl, returnOnEquity } of accounts) {
    const percent = Number(returnOnEquity);
    if (!percent) continue;
    profit += Number(unrealizedPnl);
    margin += (Number(unrealizedPnl) / percent) * 100;
  }
  return margin ? new BigNumber(String((profit / margin) * 100)).toFixed() : '0';
}

/** The spot balance of a unified account already contains the value of its positions on every DEX. */
export function addSpotBalanceToAccountState(
  state: PerpsAccountState,
  spotState: Pick<SpotClearinghouseStateResponse, 'balances'> | undefined,
  foldsSpot: boolean,
): PerpsAccountState {
  const dollars = foldsSpot ? spotState?.balances.find(({ coin }) => coin === USDC_SYMBOL) : undefined;
  if (!dollars) return state;
  const total = new BigNumber(dollars.total);
  const free = BigNumber.max(0, total.minus(dollars.hold)).toFixed();
  const shared = { spendableBalance: free, withdrawableBalance: free, totalBalance: total.toFixed() };
  // It is the balance of the main DEX, for which the exchange then reports no meaningful one.
  return { ...state, ...shared, subAccountBreakdown: { ...state.subAccountBreakdown, main: shared } };
}
