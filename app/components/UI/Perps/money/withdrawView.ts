import { USDC_DECIMALS, USDC_SYMBOL, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { createPayView } from '~/components/UI/TransactionPay';
import { getPerpsController } from '~/core/Perps';
import { useTransactionPayingAccount } from '~/screens/Confirmations';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsControllerState } from '~/selectors/perpsController';

/** What the exchange lets go of the payer's dollars, in the smallest unit. */
function useWithdrawable(): bigint | undefined {
  const payer = useTransactionPayingAccount();
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const live = useSelector(selectPerpsControllerState)?.accountState?.withdrawableBalance;
  // Another account may have been chosen while the request was open, and its balance pays nothing here.
  const isOther = payer !== undefined && !isSameAddress(payer, selected ?? '');
  const { data: read } = useQuery({
    queryKey: ['perps', 'withdrawableOf', payer],
    queryFn: async () => {
      const account = await getPerpsController()?.getAccountState({ standalone: true, userAddress: payer });
      return account?.withdrawableBalance ?? null;
    },
    enabled: isOther,
  });
  const balance = isOther ? read : live;
  if (!balance) return undefined;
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
