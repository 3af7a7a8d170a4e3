import { PREDICTIONS_DOLLAR } from '@nembra/activity-formatting';
import { COLLATERAL_TOKEN_DECIMALS } from '@nembra/predict-controller';
import { isSameHex } from '@nembra/primitives';
import { POLYGON_PUSD, POLYGON_USDCE } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { createPayView, type PayArea } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getInternalAccountByAddress } from '~/util/address';
import { usePredictBalance } from '../queries/usePredictBalance';
import { hasRelayedWallet } from './accountKind';

const DEPOSIT: PayArea = {
  title: 'predict.deposit.title',
  getToken: ({ chainId }) => ({ ...POLYGON_PUSD, symbol: PREDICTIONS_DOLLAR, chainId }),
  minimumUsd: 1,
  returnsToSource: true,
};

/** The confirmation of a deposit, which can be paid with any token. */
export const predictDepositView = createPayView(DEPOSIT);

/** The balance of the transaction's owner, in the token's smallest unit. Another account may be selected by now. */
function useWithdrawable(): bigint | undefined {
  const from = useTransactionMetadataRequest()?.txParams.from;
  // Written like the selected account's address, so that the balance in the query cache is found.
  const owner = from && getInternalAccountByAddress(from)?.address;
  const { data: balance } = usePredictBalance({ owner });
  if (balance === undefined) return undefined;
  return BigInt(new BigNumber(balance).shiftedBy(COLLATERAL_TOKEN_DECIMALS).toFixed(0, BigNumber.ROUND_HALF_UP));
}

/** The confirmation of a withdrawal, which can be received as any token on any network. */
export const predictWithdrawView = createPayView({
  title: 'predict.withdraw.title',
  // Fixed, because a Safe wallet replaces the transfer with its own call, from which the token cannot be read.
  getToken: ({ chainId, nembraPay }) => {
    const { tokenAddress = POLYGON_USDCE.address } = nembraPay ?? {};
    // Only a token that arrives in the account has the same name as there.
    const isReceived = isSameHex(tokenAddress, POLYGON_USDCE.address);
    return { ...POLYGON_USDCE, symbol: isReceived ? POLYGON_USDCE.symbol : PREDICTIONS_DOLLAR, chainId };
  },
  useBalance: useWithdrawable,
  isSentByOthers: ({ txParams }) => hasRelayedWallet(txParams.from),
  returnsToSource: true,
});
