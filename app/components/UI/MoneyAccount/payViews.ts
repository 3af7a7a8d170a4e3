import type { MoneyAccountBalance } from '@nembra/money-account-controller';
import { fromTokenMinimalUnitString } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { createPayView, type PayArea } from '~/components/UI/TransactionPay';
import { KUSD_DECIMALS, KUSD_TOKEN, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import {
  type MoneyAmountUpdate,
  readMoneyRecipient,
  updateMoneyAccountDepositTokenAmount,
  updateMoneyAccountWithdrawTokenAmount,
} from '~/core/MoneyAccount';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { MoneyAccountBalanceServiceQueryKeys } from '~/util/money';
import { updateAtomicBatchData } from '~/util/transaction-controller';

const getToken: PayArea['getToken'] = ({ chainId }) => ({
  address: selectMoneyAccountVaultConfig(ReduxService.store.getState())?.underlyingToken ?? KUSD_TOKEN_ADDRESS,
  chainId,
  symbol: KUSD_TOKEN.symbol,
  decimals: KUSD_DECIMALS,
});

async function write({ id }: TransactionMeta, updates: MoneyAmountUpdate[]): Promise<void> {
  if (updates.length === 0) throw new Error('The savings vault cannot be reached');
  for (const { nestedTransactionIndex: transactionIndex, transactionData } of updates) {
    await updateAtomicBatchData({ transactionId: id, transactionIndex, transactionData });
  }
}

const toText = (amount: bigint) => fromTokenMinimalUnitString(`${amount}`, KUSD_DECIMALS);

/** Puts money into the money account, paid with any token. */
export const moneyAccountDepositView = createPayView({
  title: 'pay.money_account_deposit',
  getToken,
  minimumUsd: 0.01,
  returnsToSource: true,
  setAmount: async (transaction, amount) =>
    write(transaction, await updateMoneyAccountDepositTokenAmount(transaction, toText(amount))),
});

/** All that the money account has, in kUSD's smallest unit. */
function useMoneyBalance(): bigint | undefined {
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const { data } = useQuery<MoneyAccountBalance>({
    queryKey: [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address],
    enabled: address !== undefined,
  });
  return data && BigInt(data.totalBalance);
}

/** Takes money out of the money account, to arrive as any token. */
export const moneyAccountWithdrawView = createPayView({
  title: 'pay.money_account_withdrawal',
  getToken,
  useBalance: useMoneyBalance,
  returnsToSource: true,
  setAmount: async (transaction, amount) => {
    const recipient = readMoneyRecipient(transaction);
    await write(transaction, await updateMoneyAccountWithdrawTokenAmount(transaction, toText(amount), recipient));
  },
});
