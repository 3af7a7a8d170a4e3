import type { Messenger } from '@nembra/controller-host';
import {
  ANY_BENEFICIARY,
  createCaveatBuilder,
  createDelegation,
  type DelegationControllerActions,
  encodeRedeemDelegations,
  exactExecution,
  exactExecutionBatch,
  limitedCalls,
  timestamp,
} from '@nembra/delegation-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type {
  NestedTransaction,
  SignedAuthorization,
  TransactionControllerActions,
  TransactionMeta,
} from '@nembra/transaction-controller';
import { getDeleVantroEnvironment } from '~/util/transactions';
import { getLatestBlock } from './askNode';
import { normalizeCallData } from './Delegation7702PublishHook';
import { buildAuthorizationList, type DelegationSigner, signDelegation } from './delegationPieces';
import { getNextNonce } from './facades';

/** The messenger for callers that pay for a transaction by other means. */
export type DelegationTransactionMessenger = Messenger<
  'TransactionPayControllerInit',
  DelegationControllerActions | KeyringControllerActions | NetworkControllerActions | TransactionControllerActions
>;

export type DelegationTransaction = { to: Hex; data: Hex; value: Hex; authorizationList?: SignedAuthorization[] };

/** Long enough for the money to be brought first. */
const VALID_FOR_SECONDS = 30 * 60;

type DelegationTerms = {
  /** The only account that can send the transaction. Without one, anyone can. */
  redeemer?: Hex;
  validForSeconds?: number;
};

/**
 * Returns one transaction that makes the calls of the given one for its account: exactly these, in this order, once.
 * It contains signatures, so it must be neither stored nor logged.
 */
export async function getDelegationTransaction(
  messenger: DelegationTransactionMessenger,
  transaction: TransactionMeta,
  _isSubsidized: boolean,
  { redeemer = ANY_BENEFICIARY, validForSeconds = VALID_FOR_SECONDS }: DelegationTerms = {},
): Promise<DelegationTransaction> {
  const { chainId, nestedTransactions = [], networkClientId, txParams } = transaction;
  const environment = getDeleVantroEnvironment(Number(chainId));
  const calls = nestedTransactions.length > 0 ? nestedTransactions.map(readCall) : [readCall(txParams)];
  const [support] = await messenger.call('TransactionController:isAtomicBatchSupported', {
    address: txParams.from,
    chainIds: [chainId],
  });
  if (!support || (support.delegationAddress && !support.isSupported)) {
    throw new Error('The account cannot make delegated calls on this chain');
  }
  const signer: DelegationSigner = {
    signDelegation: (request) => messenger.call('DelegationController:signDelegation', request),
    signEip7702Authorization: (request) => messenger.call('KeyringController:signEip7702Authorization', request),
    getNextNonce: (address, networkClientId) => {
      const getNonceLock = (...args: [string, string]) => messenger.call('TransactionController:getNonceLock', ...args);
      return getNextNonce({ getNonceLock }, address, networkClientId);
    },
  };

  const builder = createCaveatBuilder(environment);
  const [first] = calls;
  if (calls.length === 1 && first) builder.addCaveat(exactExecution, first.to, first.value, first.data);
  else builder.addCaveat(exactExecutionBatch, calls);
  const { timestamp: now } = await getLatestBlock({ messenger, networkClientId });
  const caveats = builder
    .addCaveat(timestamp, 0, now + validForSeconds)
    .addCaveat(limitedCalls, 1)
    .build();
  const delegation = createDelegation({ from: txParams.from, to: redeemer, caveats });
  const authorizationList = await buildAuthorizationList(transaction, support, signer);
  const signed = await signDelegation(chainId, delegation, signer);
  const executions = calls.map(({ to, value, data }) => ({ target: to, value: BigInt(value), callData: data }));
  return {
    to: environment.DelegationManager,
    data: encodeRedeemDelegations([[signed]], [executions]),
    value: '0x0',
    ...(authorizationList && { authorizationList }),
  };
}

function readCall({ to, value = '0x0', data }: Pick<NestedTransaction, 'to' | 'value' | 'data'>) {
  // A delegation without a target would allow any call.
  if (!to) throw new Error('A delegated call needs a target');
  return { to, value, data: normalizeCallData(data) };
}
