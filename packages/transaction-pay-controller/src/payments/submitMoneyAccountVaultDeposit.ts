import { fromTokenMinimalUnitString, type Hex, toErrorMessage } from '@nembra/primitives';
import { CHAIN_ID_MONAD, PaymentOverride, USDC_DECIMALS } from '../constants';
import { areGasFeesSponsored } from '../flags';
import { findRecentKravoVaultDeposit } from '../strategies/relay/kravo';
import type {
  PaymentCall,
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
  TransactionPayControllerMessenger,
} from '../types';
import { getNetworkClientId } from '../utils/rpc';
import { PayError } from './errors';
import { payOnce, resumeOneByOne } from './payOneByOne';

type Deposit = {
  moneyAccountAddress: Hex;
  /** The arrived amount, in the smallest units of the account's dollars. */
  sourceAmountRaw: string;
  /** From this block on the vault may have collected the money by itself. */
  fromBlock?: Hex;
  /** Calls made for this amount; requested if absent. */
  depositCalls?: PaymentCall[];
};

/** Deposits dollars that arrived in the money account into its vault, unless the vault has collected them already. */
export function submitMoneyAccountVaultDeposit(
  request: Pick<PayStrategyExecuteRequest, 'journal' | 'messenger' | 'transaction'> & Deposit,
): Promise<PayStrategyResult> {
  return tellWhereItIs(payOnce(request, createVaultWay(request)));
}

export const resumeMoneyAccountVaultDeposit = (request: PayStrategyResumeRequest & Deposit) =>
  tellWhereItIs(resumeOneByOne(request, createVaultWay(request)));

async function tellWhereItIs(deposit: Promise<PayStrategyResult>): Promise<PayStrategyResult> {
  try {
    return await deposit;
  } catch (error) {
    if (error instanceof PayError) throw error;
    throw new PayError(
      `The money has arrived in the money account, but could not be put into its vault (${toErrorMessage(error)})`,
      'failed',
    );
  }
}

type Context = Pick<PayStrategyResumeRequest, 'messenger' | 'transaction'> & Deposit;

function createVaultWay(context: Context): Parameters<typeof payOnce>[1] {
  const { fromBlock, messenger, moneyAccountAddress, sourceAmountRaw } = context;
  const findSwept = async () =>
    fromBlock && findRecentKravoVaultDeposit({ fromBlock, messenger, moneyAccountAddress, sourceAmountRaw });
  return {
    prepare: async () => {
      if (await findSwept()) return undefined;
      const calls = context.depositCalls ?? (await getDepositCalls(context, messenger));
      return {
        from: moneyAccountAddress,
        networkClientId: getNetworkClientId(messenger, CHAIN_ID_MONAD),
        // The account holds no coins for the fee.
        isGasFeeSponsored: areGasFeesSponsored(messenger, CHAIN_ID_MONAD),
        overwriteUpgrade: true,
        transactions: calls.map((params) => ({ params })),
      };
    },
    follow: async (_, sourceHash) => {
      const hash = sourceHash ?? (await findSwept());
      if (!hash) throw new Error('Missing transaction hash');
      return hash;
    },
  };
}

async function getDepositCalls(
  { sourceAmountRaw, transaction }: Context,
  messenger: TransactionPayControllerMessenger,
): Promise<PaymentCall[]> {
  const known = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  // After a restart the payment's settings are gone, but the money is still in the money account.
  const transactionData = {
    ...(known ?? { fiatPayment: {}, isLoading: false, tokens: [] }),
    paymentOverride: PaymentOverride.MoneyAccount,
  };
  const amount = fromTokenMinimalUnitString(sourceAmountRaw, USDC_DECIMALS);
  const override = { amount, transaction, transactionData };
  const { calls } = await messenger.call('TransactionPayController:getPaymentOverrideData', override);
  if (calls.length === 0) throw new Error('Missing post-quote deposit calls');
  return calls;
}
