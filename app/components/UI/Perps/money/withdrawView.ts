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

/** The paying account's withdrawable balance, in the smallest unit of USDC. */
function useWithdrawable(): bigint | undefined {
  const payer = useTransactionPayingAccount();
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const live = useSelector(selectPerpsControllerState)?.accountState?.withdrawableBalance;
  // The user may have switched accounts while the request was open; the selected account's balance does not count here.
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

/** Withdraws dollars from the exchange, received as any token on any network. */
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
