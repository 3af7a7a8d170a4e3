import { isPredictTransaction } from '@nembra/predict-controller';
import type { SmartTransactionFees } from '@nembra/smart-transactions-controller';
import {
  type PublishBatchHook,
  type PublishHook,
  type TransactionHooks,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { ReduxService } from '~/core/redux/ReduxService';
import { getSmartTransactionsFeatureFlagsForChain } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { getTransactionById } from '~/util/transactions';
import { Delegation7702PublishHook } from './Delegation7702PublishHook';
import type { DelegationSigner } from './delegationPieces';
import { RelayUnavailableError } from './errors';
import { getNextNonce, getSmartTransactionsController, type TransactionControllerView } from './facades';
import { followDelegation } from './followDelegation';
import { followSmartTransaction } from './followSmartTransaction';
import { getSelectedGasFeeToken, paysWithToken } from './gasFeeToken';
import {
  type GaslessContext,
  isGasFeeBundleEnabled,
  mayUseSmartTransaction,
  shouldUseSmartTransaction,
} from './gasless';
import { payInBundle } from './payInBundle';
import {
  FALLBACK_STX_MAX_DEADLINE_SEC,
  getFeeQuestion,
  SmartTransactionHook,
  submitBatchSmartTransactionHook,
} from './SmartTransactionHook';
import type { PublishHooksMessenger } from './types';
import { hasPayQuotes, validateRequiredQuote } from './validateRequiredQuote';

export type PublishHooksRequest = {
  getState: () => RootState;
  getTransactionController: () => TransactionControllerView;
  initMessenger: PublishHooksMessenger;
};
type PublishHooksContext = Pick<PublishHooksRequest, 'getState' | 'initMessenger'>;
type Context = PublishHooksRequest & {
  signal: AbortSignal;
  /** The fees that the relay was last asked for, and the transaction's id. */
  early: { id?: string; fees?: Promise<SmartTransactionFees | undefined> };
};

/**
 * One table entry for each way to publish, in the order in which they are tried. The first hash is used. Without any,
 * the transaction goes to the network's nodes. Ways that pay by other means come before the relays.
 */
const PUBLISH_HOOKS: ((context: Context) => PublishHook)[] = [
  getPredictHook,
  getTransactionPayHook,
  getDelegationHook,
  getBundledFeeHook,
  getSmartTransactionHook,
];

/**
 * Returns the hooks through which the app publishes transactions by relays. If no hook applies, the transaction
 * controller publishes as usual.
 */
export function getTransactionControllerHooks(request: PublishHooksRequest): TransactionHooks {
  const abort = new AbortController();
  const context: Context = { ...request, signal: abort.signal, early: {} };
  const { getState, initMessenger: messenger } = request;
  return {
    beforeSign: async (request) => {
      if (isPredictTransaction(request.transactionMeta)) return messenger.call('PredictController:beforeSign', request);
      askRelayEarly(request.transactionMeta, context);
      return undefined;
    },
    isSignedByPublishHook: (transactionMeta) => isSignedByDelegation(transactionMeta, context),
    publish: async (transactionMeta, rawTx) => {
      for (const getHook of PUBLISH_HOOKS) {
        const answer = await getHook(context)(transactionMeta, rawTx);
        if (answer?.transactionHash) return answer;
      }
      // The network's nodes would take the fee in coins, although the user chose to pay it otherwise.
      if (paysWithToken(transactionMeta) || transactionMeta.isExternalSign) throw new RelayUnavailableError();
      return undefined;
    },
    publishBatch: publishBatchHook(context),
    canPublishBatch: async ({ networkClientId }) => {
      const { configuration } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
      return isGasFeeBundleEnabled(configuration.chainId, getGaslessContext(context)).catch(() => false);
    },
    resumeRelayed: async (transactionMeta) => {
      const { chainId, networkClientId, relay } = transactionMeta;
      if (relay?.by === 'pay') {
        return messenger.call('TransactionPayController:resumePayment', { transaction: transactionMeta });
      }
      if (relay?.by === 'predict') return messenger.call('PredictController:resume', transactionMeta);
      const network = { messenger, networkClientId, signal: abort.signal };
      if (relay?.by === 'delegation') return { transactionHash: await followDelegation(transactionMeta, network) };
      const { maxDeadline = FALLBACK_STX_MAX_DEADLINE_SEC } = getSmartTransactionsFeatureFlagsForChain(
        getState(),
        chainId,
      );
      // Without a uuid the relay cannot be asked about the transaction, and may never have got it.
      const following = { ...network, maxDeadlineMs: relay?.uuid ? maxDeadline * 1000 : 0 };
      return { transactionHash: await followSmartTransaction(transactionMeta, following) };
    },
    stop: () => abort.abort(),
  };
}

export function getGaslessContext({ getState, initMessenger: messenger }: PublishHooksContext): GaslessContext {
  return {
    getState,
    fetchLiveness: (request) => messenger.call('SmartTransactionsController:fetchLiveness', request),
    getKeyringForAccount: (address) => messenger.call('KeyringController:getKeyringForAccount', address),
    isAtomicBatchSupported: (request) => messenger.call('TransactionController:isAtomicBatchSupported', request),
  };
}

/** Asks the relay while the payment gets its nonce, since the user waits. `getSmartTransactionHook` uses the answers. */
function askRelayEarly(transactionMeta: TransactionMeta, context: Context): void {
  const { id, chainId, isExternalSign, isGasFeeSponsored, type } = transactionMeta;
  const { early, initMessenger: messenger } = context;
  const question = getFeeQuestion(transactionMeta);
  const isInBundle = paysWithToken(transactionMeta) || type === TransactionType.gasPayment;
  const isSignedLater = isExternalSign || isGasFeeSponsored || hasPayQuotes(transactionMeta, messenger);
  if (!question || isInBundle || isSignedLater || !mayUseSmartTransaction(chainId, context)) return;
  void messenger.call('SmartTransactionsController:fetchLiveness', { chainId });
  early.id = id;
  early.fees = messenger.call('SmartTransactionsController:getFees', question).catch(() => undefined);
}

/**
 * Whether the account signs a delegation instead of the transaction. The hook then finds out whether a relay takes it.
 * The answer is a promise only if a relay has to be asked.
 */
function isSignedByDelegation(transactionMeta: TransactionMeta, context: Context): boolean | Promise<boolean> {
  const { chainId, isGasFeeSponsored, txParams } = transactionMeta;
  // Bundles cannot be sponsored.
  if (hasPayQuotes(transactionMeta, context.initMessenger) || isGasFeeSponsored) return true;
  if (!paysWithToken(transactionMeta)) return false;
  // In a bundle, the payment of the fee would wait for the end of the upgrade.
  if (txParams.authorizationList?.length || !mayUseSmartTransaction(chainId, context)) return true;
  return isGasFeeBundleEnabled(chainId, getGaslessContext(context)).then((isEnabled) => !isEnabled);
}

/** Payments for predictions are made by the account's wallet at the venue, which needs no coins for it. */
function getPredictHook({ getState, initMessenger: messenger }: Context): PublishHook {
  return async (transaction) => {
    if (!isPredictTransaction(transaction)) return undefined;
    validateRequiredQuote(transaction, messenger, getState());
    await messenger.call('PredictController:beforePublish', transaction);
    return hasPayQuotes(transaction, messenger) ? undefined : messenger.call('PredictController:publish', transaction);
  };
}

/**
 * Publishes payments that are paid with another token, from another chain or with money. The payment is then made by
 * other transactions, not by this one.
 */
function getTransactionPayHook(context: Context): PublishHook {
  const { getState, initMessenger: messenger } = context;
  return async (transaction) => {
    validateRequiredQuote(transaction, messenger, getState());
    if (!hasPayQuotes(transaction, messenger)) return undefined;
    const isSmartTransaction = await shouldUseSmartTransaction(transaction.chainId, getGaslessContext(context));
    return messenger.call('TransactionPayController:executePayment', { transaction, isSmartTransaction });
  };
}

function getDelegationHook(context: Context): PublishHook {
  const { getTransactionController, initMessenger: messenger, signal } = context;
  const signer: DelegationSigner = {
    signDelegation: (request) => messenger.call('DelegationController:signDelegation', request),
    signEip7702Authorization: (request) => messenger.call('KeyringController:signEip7702Authorization', request),
    getNextNonce: (address, networkClientId) => getNextNonce(getTransactionController(), address, networkClientId),
  };
  return new Delegation7702PublishHook({ ...getGaslessContext(context), messenger, signer, signal }).getHook();
}

function getBundledFeeHook({ initMessenger }: Context): PublishHook {
  return async (transactionMeta) => {
    const token = transactionMeta.isExternalSign ? undefined : getSelectedGasFeeToken(transactionMeta);
    return token && payInBundle(transactionMeta, token, initMessenger);
  };
}

function getSmartTransactionHook(context: Context): PublishHook {
  return async (transactionMeta) => {
    if (transactionMeta.isExternalSign || paysWithToken(transactionMeta)) return undefined;
    const hook = new SmartTransactionHook({
      ...(await prepareSmartTransaction(transactionMeta, context)),
      earlyFees: context.early.id === transactionMeta.id ? context.early.fees : undefined,
      transactionMeta,
    });
    return hook.submit();
  };
}

/** Publishes the signed calls of a batch together, if the relay supports that. */
export function publishBatchHook(context: Context): PublishBatchHook {
  return async ({ transactions }) => {
    const id = transactions.at(-1)?.id ?? '';
    const transactionMeta = getTransactionById(id, context.getTransactionController());
    if (!transactionMeta) {
      throw new Error(`publishBatchSmartTransactionHook: Could not find transaction with id ${id}`);
    }
    const prepared = await prepareSmartTransaction(transactionMeta, context);
    if (!prepared.shouldUseSmartTransaction) return undefined;
    const result = await submitBatchSmartTransactionHook({ ...prepared, transactionMeta, transactions });
    if (result) for (const call of transactions) noteSubmissionMethod(call.id);
    return result;
  };
}

/** The submission method in analytics events. */
const VIGILO_STX = 'vigilo_smart_transaction';

function noteSubmissionMethod(id: string): void {
  try {
    const params = { properties: { transaction_submission_method: VIGILO_STX }, sensitiveProperties: {} };
    ReduxService.store.dispatch(updateConfirmationMetric({ id, params }));
  } catch {
    // A failed analytics event must not stop a payment.
  }
}

async function prepareSmartTransaction({ chainId }: TransactionMeta, context: Context) {
  const { getState, getTransactionController, initMessenger, signal } = context;
  return {
    controllerMessenger: initMessenger,
    featureFlags: getSmartTransactionsFeatureFlagsForChain(getState(), chainId),
    shouldUseSmartTransaction: await shouldUseSmartTransaction(chainId, getGaslessContext(context)),
    signal,
    smartTransactionsController: getSmartTransactionsController(initMessenger),
    transactionController: getTransactionController(),
  };
}
