import { type PerpsAccountState, USDC_DECIMALS, USDC_SYMBOL, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { createPayView } from '~/components/UI/TransactionPay';
import { getPerpsController } from '~/core/Perps';
import { useTransactionPayingAccount } from '~/screens/Confirmations';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsControllerState } from '~/selectors/perpsController';

/** What the paying account can withdraw as another token, in the smallest unit of USDC. */
function useWithdrawable(): bigint | undefined {
  const payer = useTransactionPayingAccount();
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const live = useSelector(selectPerpsControllerState)?.accountState;
  // The user may have switched accounts while the request was open; the selected account's balance does not count here.
  const isOther = payer !== undefined && !isSameAddress(payer, selected ?? '');
  const { data: read } = useQuery({
    queryKey: ['perps', 'withdrawableOf', payer],
    queryFn: async () =>
      (await getPerpsController()?.getAccountState({ standalone: true, userAddress: payer })) ?? null,
    enabled: isOther,
  });
  const account = isOther ? read : live;
  return account ? getPayable(account) : undefined;
}

/** The service is paid from the main DEX. Only a withdrawal as dollars also gathers what lies on the others. */
function getPayable({ withdrawableBalance, subAccountBreakdown }: PerpsAccountState): bigint {
  const payable = new BigNumber(subAccountBreakdown?.main?.withdrawableBalance ?? withdrawableBalance);
  return BigInt(payable.shiftedBy(USDC_DECIMALS).toFixed(0, BigNumber.ROUND_DOWN));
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
