import { USDC_DECIMALS, USDC_SYMBOL, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { createPayView } from '~/components/UI/TransactionPay';
import { selectPerpsControllerState } from '~/selectors/perpsController';

/** What the exchange lets go, in the smallest unit of its dollar. */
function useWithdrawable(): bigint | undefined {
  const balance = useSelector(selectPerpsControllerState)?.accountState?.withdrawableBalance;
  if (balance === undefined) return undefined;
  return BigInt(new BigNumber(balance).shiftedBy(USDC_DECIMALS).toFixed(0, BigNumber.ROUND_DOWN));
}

/** Takes dollars out of the exchange, to arrive as any token on any network. */
export const perpsWithdrawView = createPayView({
  title: 'perps.withdrawal.title',
  getToken: ({ chainId, txParams }) => ({
    address: txParams.to as Hex,
    chainId,
    symbol: USDC_SYMBOL,
    decimals: USDC_DECIMALS,
  }),
  minimumUsd: Number(WITHDRAWAL_CONSTANTS.DefaultMinAmount),
  useBalance: useWithdrawable,
  returnsToSource: true,
});
