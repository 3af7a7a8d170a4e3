import { COLLATERAL_TOKEN_DECIMALS } from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { POLYGON_USDCE } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { createPayView, type PayArea } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getInternalAccountByAddress } from '~/util/address';
import { usePredictBalance } from '../queries/usePredictBalance';
import { hasRelayedWallet } from './accountKind';

const DEPOSIT_TYPES: readonly (TransactionType | undefined)[] = [
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
];

/** The dollar that a deposit brings may be one call of several. */
function readDepositToken({ nestedTransactions = [], txParams }: TransactionMeta): Hex {
  const deposit = nestedTransactions.find(({ type }) => DEPOSIT_TYPES.includes(type));
  return (deposit?.to ?? txParams.to) as Hex;
}

const DEPOSIT: PayArea = {
  title: 'predict.deposit.title',
  getToken: (transaction) => ({
    address: readDepositToken(transaction),
    chainId: transaction.chainId,
    symbol: 'pUSD',
    decimals: COLLATERAL_TOKEN_DECIMALS,
  }),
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
