import { COLLATERAL_TOKEN_DECIMALS } from '@nembra/predict-controller';
import { POLYGON_PUSD, POLYGON_USDCE } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { createPayView, type PayArea } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getInternalAccountByAddress } from '~/util/address';
import { usePredictBalance } from '../queries/usePredictBalance';
import { hasRelayedWallet } from './accountKind';

const DEPOSIT: PayArea = {
  title: 'predict.deposit.title',
  getToken: ({ chainId }) => ({ ...POLYGON_PUSD, chainId }),
  minimumUsd: 1,
  returnsToSource: true,
};

/** Brings dollars to the venue, paid with any token. */
export const predictDepositView = createPayView(DEPOSIT);

/** What the balance of its owner shows, in the smallest unit of its dollar. Another account may be selected by now. */
function useWithdrawable(): bigint | undefined {
  const from = useTransactionMetadataRequest()?.txParams.from;
  // Written as that of the selected account, whose balance has been read already.
  const owner = from && getInternalAccountByAddress(from)?.address;
  const { data: balance } = usePredictBalance({ owner });
  if (balance === undefined) return undefined;
  return BigInt(new BigNumber(balance).shiftedBy(COLLATERAL_TOKEN_DECIMALS).toFixed(0, BigNumber.ROUND_HALF_UP));
}

/** Takes dollars out of the venue, to arrive as any token on any network. */
export const predictWithdrawView = createPayView({
  title: 'predict.withdraw.title',
  // The transaction does not tell it for long: after the yes it is a call of an older wallet, to that wallet.
  getToken: ({ chainId }) => ({ ...POLYGON_USDCE, chainId }),
  useBalance: useWithdrawable,
  isSentByOthers: ({ txParams }) => hasRelayedWallet(txParams.from),
  returnsToSource: true,
});
