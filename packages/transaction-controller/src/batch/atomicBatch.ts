import { type Hex, rpcErrors } from '@nembra/primitives';
import { generateEIP7702BatchTransaction } from '../eip7702/batchData';
import { isAccountUpgradedToEIP7702 } from '../eip7702/delegation';
import type { TransactionControllerMessenger } from '../messenger';
import {
  type Authorization,
  type BatchCall,
  type NestedTransaction,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
  TransactionType,
} from '../types';
import { getEIP7702SupportedChains, getEIP7702UpgradeContractAddress } from '../utils/flags';
import { projectLogger } from '../utils/log';
import { getChainId } from '../utils/network';
import { determineTransactionType } from '../utils/transactionType';
import { wouldFail } from './checkCall';
import { ERROR_MESSAGE_NO_PUBLIC_KEY } from './isAtomicBatchSupported';
import type { BatchContext } from './types';

/** Callers recognise this message and may then send the calls one by one. */
export const ERROR_MESSAGE_CHAIN_UNSUPPORTED = 'Chain does not support EIP-7702';
export const ERROR_MESSAGE_NO_UPGRADE_CONTRACT = 'Upgrade contract address not found';

/** Runs all calls as one transaction of the account to itself. Resolves once it is published. */
export async function addTransactionBatchWith7702(batchId: Hex, context: BatchContext): Promise<{ batchId: Hex }> {
  const { addTransaction, messenger, publicKeyEIP7702: publicKey, request } = context;
  const { from, networkClientId, transactions } = request;
  const chainId = getChainId({ messenger, networkClientId });
  if (!getEIP7702SupportedChains({ messenger }).includes(chainId)) {
    throw rpcErrors.internal(ERROR_MESSAGE_CHAIN_UNSUPPORTED);
  }
  if (!publicKey) throw rpcErrors.internal(ERROR_MESSAGE_NO_PUBLIC_KEY);

  const upgrade = await isAccountUpgradedToEIP7702({ address: from, chainId, publicKey, messenger, networkClientId });
  // The account runs another wallet's code. Only a caller that asks for it may replace that code.
  if (upgrade.delegationAddress && !upgrade.isSupported && !request.overwriteUpgrade) {
    throw rpcErrors.internal('Account upgraded to unsupported contract');
  }
  const nestedTransactions = await Promise.all(
    transactions.map(async ({ params, type }) => ({
      ...params,
      type: type ?? (await determineTransactionType({ ...params, from }, { messenger, networkClientId })),
    })),
  );
  const authorizationList = await buildBatchAuthorizationList({
    chainId,
    messenger,
    providedAuthorizationList: request.authorizationList,
    publicKeyEIP7702: publicKey,
    requiresUpgrade: !upgrade.isSupported,
  });
  const txParams: TransactionParams = {
    from,
    ...generateEIP7702BatchTransaction(from, nestedTransactions),
    ...getBatchFees(transactions),
    ...(request.gasLimit7702 && { gas: request.gasLimit7702 }),
    ...(authorizationList && { authorizationList, type: TransactionEnvelopeType.setCode }),
  };

  const existingTransaction = transactions.find((call) => call.existingTransaction)?.existingTransaction;
  if (existingTransaction) {
    await convertTransactionToEIP7702({ batchId, context, existingTransaction, nestedTransactions, txParams });
    return { batchId };
  }

  const { origin, securityAlertId, validateSecurity } = request;
  if (validateSecurity) {
    const securityRequest = { method: 'eth_sendTransaction', params: [txParams], origin };
    validateSecurity(securityRequest, chainId).catch((error) => projectLogger('Failed to validate security', error));
  }
  const { result } = await addTransaction(txParams, {
    actionId: request.requestId,
    assetsFiatValues: transactions.find(({ assetsFiatValues }) => assetsFiatValues)?.assetsFiatValues,
    batchId,
    excludeNativeTokenForFee: request.excludeNativeTokenForFee,
    gasFeeToken: request.gasFeeToken,
    gasFeeTokenLimit: request.gasFeeTokenLimit,
    isGasFeeSponsored: request.isGasFeeSponsored,
    isInternal: request.isInternal,
    nestedTransactions,
    networkClientId,
    origin,
    paysFor: request.paysFor,
    requireApproval: request.requireApproval,
    requiredAssets: request.requiredAssets,
    ...(securityAlertId && { securityAlertResponse: { securityAlertId } }),
    type: TransactionType.batch,
  });
  await result;
  return { batchId };
}

/** Missing fees are filled in as for any transaction. */
function getBatchFees(transactions: BatchCall[]): Partial<TransactionParams> {
  const named = transactions.find(({ params }) => params.maxFeePerGas ?? params.maxPriorityFeePerGas)?.params;
  return named ? { maxFeePerGas: named.maxFeePerGas, maxPriorityFeePerGas: named.maxPriorityFeePerGas } : {};
}

/** Returns the account's own authorization first if it needs an upgrade; undefined when there are none. */
export async function buildBatchAuthorizationList({
  chainId,
  messenger,
  providedAuthorizationList = [],
  publicKeyEIP7702: publicKey,
  requiresUpgrade,
}: {
  chainId: Hex;
  messenger: TransactionControllerMessenger;
  providedAuthorizationList?: Authorization[];
  publicKeyEIP7702: string | undefined;
  requiresUpgrade: boolean;
}): Promise<Authorization[] | undefined> {
  const authorizationList = [...providedAuthorizationList];
  if (requiresUpgrade) {
    const address = await getEIP7702UpgradeContractAddress({ chainId, messenger, publicKey });
    if (!address) throw rpcErrors.internal(ERROR_MESSAGE_NO_UPGRADE_CONTRACT);
    authorizationList.unshift({ address });
  }
  return authorizationList.length > 0 ? authorizationList : undefined;
}

/** Turns a signed but unpublished transaction into the whole batch, with the same nonce. */
export async function convertTransactionToEIP7702({
  batchId,
  context,
  existingTransaction: { id, onPublish },
  nestedTransactions,
  txParams,
}: {
  batchId: Hex;
  context: BatchContext;
  existingTransaction: NonNullable<BatchCall['existingTransaction']>;
  nestedTransactions: NestedTransaction[];
  txParams: TransactionParams;
}): Promise<void> {
  const existing = context.getTransaction(id);
  if (!existing) throw new Error('Existing transaction not found');
  projectLogger('Converting existing transaction to 7702', { batchId, id });
  const { gas, simulationFails } = await context.estimateGas(txParams, existing.networkClientId);
  // A failed estimate sets a third of a block as the limit, and the user is not asked again.
  if (simulationFails) throw wouldFail(simulationFails.reason);
  projectLogger('Estimated gas for converted EIP-7702 transaction', gas);

  context.updateTransaction(id, (transaction) => {
    const { maxFeePerGas, maxPriorityFeePerGas, nonce, type } = transaction.txParams;
    transaction.batchId = batchId;
    transaction.nestedTransactions = nestedTransactions;
    transaction.txParams = {
      ...txParams,
      gas,
      gasLimit: gas,
      maxFeePerGas,
      maxPriorityFeePerGas,
      nonce,
      type: txParams.type ?? type ?? TransactionEnvelopeType.feeMarket,
    };
  });
  const { newSignature } = await updateTransactionSignature({ context, transactionId: id });
  onPublish?.({ transactionHash: undefined, newSignature });
  projectLogger('Transaction updated to EIP-7702', id);
}

export async function updateTransactionSignature({
  context,
  transactionId,
}: {
  context: BatchContext;
  transactionId: string;
}): Promise<{ newSignature: Hex; transactionMeta: TransactionMeta }> {
  const transaction = context.getTransaction(transactionId);
  if (!transaction) throw new Error('Existing transaction not found');
  projectLogger('Re-signing existing transaction', transactionId, transaction.txParams);
  const newSignature = await context.signTransaction(transaction);
  if (!newSignature) throw new Error('Failed to re-sign transaction');
  projectLogger('New signature', transactionId);
  return { newSignature, transactionMeta: context.getTransaction(transactionId) ?? transaction };
}
