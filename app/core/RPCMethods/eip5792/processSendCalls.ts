import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { findKeyringOfAccount } from '@nembra/keyring-controller';
import { type Hex, isSameHex, JsonRpcError, providerErrors, rpcErrors, toHex } from '@nembra/primitives';
import {
  createBatchId,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
} from '@nembra/transaction-controller';
import type { EngineMessenger } from '~/core/Engine/types';
import { toBatchIdStart } from './toBatchIdStart';
import {
  type AssetRequest,
  EIP5792ErrorCode,
  EIP7682ErrorCode,
  type RequiredAsset,
  type SendCalls,
  type SendCallsHooks,
  type SendCallsResult,
} from './types';
import { canUpgrade, listAuxiliaryFunds, validateSendCalls, validateSingleSendCall } from './validation';

export type Eip5792Messenger = Pick<EngineMessenger, 'call' | 'subscribe' | 'unsubscribe'>;

type Batch = {
  hooks: SendCallsHooks;
  messenger: Eip5792Messenger;
  sendCalls: SendCalls;
  request: JsonRpcRequest & { networkClientId: string };
  requestId: string;
  chainId: Hex;
  from: Hex;
  batchId: Hex;
  securityAlertId: string;
};

/** Asks the user to approve a site's calls and sends them: one call as a plain transaction, several as a batch. */
export async function processSendCalls(
  hooks: SendCallsHooks,
  messenger: Eip5792Messenger,
  sendCalls: SendCalls,
  request: JsonRpcRequest,
): Promise<SendCallsResult> {
  const { networkClientId } = request;
  if (!networkClientId) throw rpcErrors.internal('The request names no network.');
  const { chainId } = messenger.call('NetworkController:getNetworkClientById', networkClientId).configuration;
  const permitted = hooks.getPermittedAccountsForOrigin();
  const from = sendCalls.from ? permitted.find((account) => isSameHex(account, sendCalls.from)) : permitted[0];
  if (!from) throw providerErrors.unauthorized();
  const start = toBatchIdStart(sendCalls.id ?? createBatchId(), request.origin);
  const { transactions } = messenger.call('TransactionController:getState');
  if (openStarts.has(start) || transactions.some(({ batchId }) => batchId?.startsWith(start))) {
    throw new JsonRpcError(EIP5792ErrorCode.DuplicateId, 'There is already a bundle submitted with this ID.');
  }
  const batch: Batch = {
    hooks,
    messenger,
    sendCalls,
    request: { ...request, networkClientId },
    requestId: request.key ?? String(request.id || ''),
    chainId,
    from,
    // After a refusal, a site may use its id again. The new question must not be taken for the answered one.
    batchId: `${start}${createBatchId().slice(2)}`,
    securityAlertId: crypto.randomUUID(),
  };
  openStarts.set(start, chainId);
  try {
    await (sendCalls.calls.length === 1 ? processSingleTransaction(batch) : processMultipleTransaction(batch));
  } finally {
    openStarts.delete(start);
  }
  return { id: sendCalls.id ?? batch.batchId };
}

/** The chains of the open requests, by the start of their batch ids. The others are found with their transactions. */
export const openStarts = new Map<Hex, Hex>();

async function processSingleTransaction({
  hooks,
  messenger,
  sendCalls,
  request: { networkClientId, origin },
  requestId,
  chainId,
  from,
  batchId,
  securityAlertId,
}: Batch): Promise<void> {
  const keyringType = getAccountKeyringType(from, messenger);
  validateSingleSendCall(sendCalls, chainId, keyringType, hooks.isAuxiliaryFundsSupported);
  await bringInAuxiliaryFunds({ hooks, keyringType, sendCalls, chainId, from, networkClientId });
  const [{ to, data, value } = {}] = sendCalls.calls;
  const params: TransactionParams = { to, data, value, type: TransactionEnvelopeType.feeMarket, from };
  void hooks.validateSecurity(securityAlertId, { method: 'eth_sendTransaction', params: [params], origin }, chainId);
  hooks.claim?.(batchId);
  await hooks.addTransaction(params, {
    batchId,
    networkClientId,
    origin,
    requestId,
    requiredAssets: dedupeAuxiliaryFundsRequiredAssets(sendCalls),
    securityAlertResponse: { securityAlertId },
  });
}

async function processMultipleTransaction({
  hooks,
  messenger,
  sendCalls,
  request: { networkClientId, origin },
  requestId,
  chainId,
  from,
  batchId,
  securityAlertId,
}: Batch): Promise<void> {
  const [support] = await hooks.isAtomicBatchSupported({ address: from, chainIds: [chainId] });
  const keyringType = getAccountKeyringType(from, messenger);
  const { isAtomic } = validateSendCalls({
    sendCalls,
    chainId,
    isUpgradeDismissed: hooks.getDismissSmartAccountSuggestionEnabled(),
    support,
    keyringType,
    isAuxiliaryFundsSupported: hooks.isAuxiliaryFundsSupported,
  });
  await bringInAuxiliaryFunds({ hooks, keyringType, sendCalls, chainId, from, networkClientId });
  hooks.claim?.(batchId);
  const batch = hooks.addTransactionBatch({
    batchId,
    // Calls that could run atomically must never run partly.
    ...(isAtomic ? { disableHook: true, disableSequential: true } : { disable7702: true }),
    from,
    networkClientId,
    origin,
    requestId,
    requiredAssets: dedupeAuxiliaryFundsRequiredAssets(sendCalls),
    securityAlertId,
    transactions: sendCalls.calls.map(({ to, data, value }) => ({ params: { to, data, value } })),
    validateSecurity: (securityRequest, chain) =>
      hooks.validateSecurity(
        securityAlertId,
        securityRequest as Parameters<SendCallsHooks['validateSecurity']>[1],
        chain,
      ),
  });
  await untilSent(batchId, batch, messenger);
}

/**
 * Has the user bring in the money before the calls are shown: only with it can they be simulated, and until the user
 * has seen them, nothing is signed for them.
 */
async function bringInAuxiliaryFunds({
  hooks,
  keyringType,
  sendCalls,
  ...request
}: Pick<Batch, 'hooks' | 'sendCalls'> & AssetRequest & { keyringType: string | undefined }): Promise<void> {
  if (!canUpgrade(keyringType) || !hooks.isAuxiliaryFundsSupported(request.chainId)) return;
  const isOptional = listAuxiliaryFunds(sendCalls).every(({ optional }) => optional);
  for (const asset of dedupeAuxiliaryFundsRequiredAssets(sendCalls) ?? []) {
    if (asset.standard !== 'erc20' || (await hooks.bringInAsset(asset, request)) || isOptional) continue;
    throw new JsonRpcError(
      EIP7682ErrorCode.UnsupportedAsset,
      `The requested asset ${asset.address} is not available through the wallet’s auxiliary fund system`,
    );
  }
}

/**
 * Resolves as soon as the first call was sent. If a later call is refused, the site must not hear that everything was,
 * or it would ask for the first payment again.
 */
async function untilSent(batchId: Hex, batch: Promise<unknown>, messenger: Eip5792Messenger): Promise<void> {
  let noteSubmitted = (_event: { transactionMeta: TransactionMeta }) => {};
  const firstCall = new Promise<void>((resolve) => {
    noteSubmitted = ({ transactionMeta }) => {
      if (transactionMeta.batchId === batchId) resolve();
    };
  });
  messenger.subscribe('TransactionController:transactionSubmitted', noteSubmitted);
  try {
    await Promise.race([firstCall, batch]);
  } finally {
    messenger.unsubscribe('TransactionController:transactionSubmitted', noteSubmitted);
  }
}

/** Returns the assets that the calls need from auxiliary funds, each asset once. */
export function dedupeAuxiliaryFundsRequiredAssets(sendCalls: SendCalls): RequiredAsset[] | undefined {
  const assets = listAuxiliaryFunds(sendCalls).flatMap(({ requiredAssets = [] }) => requiredAssets);
  const byKey = new Map<string, RequiredAsset>();
  for (const asset of assets) {
    const key = `${asset.address.toLowerCase()}-${asset.standard}`;
    const first = byKey.get(key);
    byKey.set(key, first ? { ...first, amount: toHex(BigInt(first.amount) + BigInt(asset.amount)) } : asset);
  }
  return byKey.size > 0 ? [...byKey.values()] : undefined;
}

export function getAccountKeyringType(address: Hex, messenger: Eip5792Messenger): string | undefined {
  const { keyrings } = messenger.call('KeyringController:getState');
  return findKeyringOfAccount(keyrings, address)?.type;
}
