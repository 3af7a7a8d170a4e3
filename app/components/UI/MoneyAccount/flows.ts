import type { Hex } from '@nembra/primitives';
import { type BatchCall, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { addNetworkIfMissing } from '~/components/UI/Networks';
import { EngineHolder } from '~/core/Engine/holder';
import {
  addMoneyBatch,
  getMoneyAccountDepositTransactionsData,
  getMoneyAccountWithdrawTransactionsData,
  type MoneyCallParams,
  refreshMoneyAccountBalance,
} from '~/core/MoneyAccount';
import { ReduxService } from '~/core/redux/ReduxService';
import { ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectPaymentMethods } from '~/selectors/rampsController';
import { AppLogger } from '~/util/logger';
import { type MoneyAccountDepositIntent, setMoneyAccountDepositIntent } from '~/util/money';

export type PreferredPaymentToken = { address: Hex; chainId: Hex };

export type MoneyDepositOptions = {
  preferredPaymentToken?: PreferredPaymentToken;
  /** The reason for the deposit. It decides whether an amount is filled in. */
  intent?: MoneyAccountDepositIntent;
  /** Preselects payment by card or bank transfer. */
  autoSelectFiatPayment?: boolean;
  onDepositSetupFailure?: () => void;
};

export type MoneyWithdrawalOptions = {
  /** Defaults to the selected account. */
  recipient?: Hex;
};

type Begin = {
  getCalls(chainId: Hex): Promise<MoneyCallParams[]>;
  types: readonly TransactionType[];
  /** Sets known details of the payment before the user sees it. */
  prepare?(transaction: TransactionMeta): void;
};

/** Creates a transaction of the money account with empty amounts, and opens its amount screen. */
async function begin({ getCalls, types, prepare }: Begin): Promise<void> {
  await requestConfirmation(
    async () => {
      const state = ReduxService.store.getState();
      const from = selectPrimaryMoneyAccount(state)?.address;
      const chainId = selectMoneyAccountVaultConfig(state)?.chainId;
      if (!from || !chainId) throw new Error('There is no money account to be had');
      await addNetworkIfMissing(chainId);
      const calls = await getCalls(chainId);
      if (calls.length === 0) throw new Error('The savings vault cannot be reached');
      const transactions = calls.map((params, index): BatchCall => ({ params, type: types[index] }));
      const transaction = await addMoneyBatch({ from, chainId, transactions });
      prepare?.(transaction);
    },
    { loader: ConfirmationLoader.CustomAmount },
  );
}

/** Sets the payment method that the user has already chosen. If it cannot pay, the screen selects one as usual. */
function choosePayer({ id: transactionId }: TransactionMeta, { preferredPaymentToken, autoSelectFiatPayment }: Payer) {
  const { TransactionPayController } = EngineHolder.context;
  if (preferredPaymentToken) {
    const { address: tokenAddress, chainId } = preferredPaymentToken;
    try {
      TransactionPayController.updatePaymentToken({ transactionId, tokenAddress, chainId });
    } catch (error) {
      // A token's page also offers a deposit to users who do not hold the token.
      AppLogger.log('The preferred token cannot pay for the deposit', error);
    }
  }
  const [method] = selectPaymentMethods(ReduxService.store.getState()).data;
  if (autoSelectFiatPayment && method) {
    TransactionPayController.updateFiatPayment({
      transactionId,
      callback: (payment) => {
        payment.selectedPaymentMethodId = method.id;
      },
    });
  }
}
type Payer = Pick<MoneyDepositOptions, 'preferredPaymentToken' | 'autoSelectFiatPayment'>;

export async function initiateDeposit({
  onDepositSetupFailure,
  intent,
  ...payer
}: MoneyDepositOptions = {}): Promise<void> {
  try {
    await begin({
      getCalls: (chainId) => getMoneyAccountDepositTransactionsData(chainId, '0'),
      types: [TransactionType.tokenMethodApprove, TransactionType.moneyAccountDeposit],
      prepare: (transaction) => {
        choosePayer(transaction, payer);
        if (intent) setMoneyAccountDepositIntent(transaction.id, intent);
      },
    });
  } catch (error) {
    onDepositSetupFailure?.();
    throw error;
  }
}

/** Resolves with the id of the transaction that the user is asked about. */
export async function initiateWithdrawal({ recipient }: MoneyWithdrawalOptions = {}): Promise<string | undefined> {
  refreshMoneyAccountBalance();
  let transactionId: string | undefined;
  await begin({
    getCalls: (chainId) => getMoneyAccountWithdrawTransactionsData(chainId, '0', recipient),
    types: [TransactionType.moneyAccountWithdraw, TransactionType.tokenMethodTransfer],
    prepare: ({ id }) => {
      transactionId = id;
    },
  });
  return transactionId;
}
