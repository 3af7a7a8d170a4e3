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

/** In a unified account the free dollars are part of the spot balance. */
export function addSpotBalanceToAccountState(
  state: PerpsAccountState,
  spotState: Pick<SpotClearinghouseStateResponse, 'balances'> | undefined,
  foldsSpot: boolean,
): PerpsAccountState {
  const dollars = foldsSpot ? spotState?.balances.find(({ coin }) => coin === USDC_SYMBOL) : undefined;
  if (!dollars) return state;
  const free = BigNumber.max(0, new BigNumber(dollars.total).minus(dollars.hold));
  return {
    ...state,
    spendableBalance: free.plus(state.spendableBalance).toFixed(),
    withdrawableBalance: free.plus(state.withdrawableBalance).toFixed(),
    totalBalance: new BigNumber(dollars.total).plus(state.totalBalance).toFixed(),
  };
}
