import type { Messenger } from '@nembra/controller-host';
import {
  ANY_BENEFICIARY,
  createCaveatBuilder,
  createDelegation,
  type DelegationControllerActions,
  encodeRedeemDelegations,
  exactExecution,
  exactExecutionBatch,
  getDelegationHash,
  limitedCalls,
  timestamp,
  uniqueId,
} from '@nembra/delegation-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type {
  NembraPay,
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
import { createPaymentId, type DelegationState, isIdUsed, type PaymentKey, readUse, takeTurn } from './paymentIds';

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
  /** Set for a payment that another phone with the same recovery phrase may make at the same moment. */
  payment?: {
    /** What the user was asked, without anything that a service has quoted. */
    purpose: string;
    /** Throws when another phone has made the payment already. */
    lookAgain(): Promise<void>;
  };
};

/**
 * Returns one transaction that makes the calls of the given one for its account: exactly these, in this order, once.
 * It contains signatures, so it must be neither stored nor logged.
 */
export async function getDelegationTransaction(
  messenger: DelegationTransactionMessenger,
  transaction: TransactionMeta,
  _isSubsidized: boolean,
  { payment, redeemer = ANY_BENEFICIARY, validForSeconds = VALID_FOR_SECONDS }: DelegationTerms = {},
): Promise<DelegationTransaction> {
  const { chainId, id, nestedTransactions = [], networkClientId, txParams } = transaction;
  const { from } = txParams;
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
  const { number: block, timestamp: now } = await getLatestBlock({ messenger, networkClientId });
  const expiresAt = now + validForSeconds;
  // The id is chosen by the state of this block, and the look sees every payment up to it.
  const [paymentId] = await Promise.all([
    payment &&
      takePaymentId(
        messenger,
        { account: from, chainId, purpose: payment.purpose },
        { account: from, block, environment, messenger, networkClientId },
        { expiresAt, now },
      ),
    payment?.lookAgain(),
  ]);
  if (paymentId) builder.addCaveat(uniqueId, paymentId);
  const caveats = builder.addCaveat(timestamp, 0, expiresAt).addCaveat(limitedCalls, 1).build();
  const delegation = createDelegation({ from, to: redeemer, caveats });
  if (paymentId) {
    await noteDelegation(messenger, id, {
      account: from,
      chainId,
      hash: getDelegationHash(delegation),
      paymentId,
      expiresAt,
    });
  }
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

async function takePaymentId(
  messenger: DelegationTransactionMessenger,
  payment: PaymentKey,
  state: DelegationState,
  times: { expiresAt: number; now: number },
): Promise<Hex | undefined> {
  if (!state.environment.caveatEnforcers.IdEnforcer) return undefined;
  const getMark = (turn: number) => createPaymentId(payment, turn);
  const transactions = messenger.call('TransactionController:getTransactions');
  return getMark(await takeTurn({ ...times, getMark, isUsed: (id) => isIdUsed(id, state), transactions }));
}

/**
 * Stores the delegation before anyone gets it. Otherwise, after a restart, an equal payment would use the same payment
 * id, and the chain would refuse one of the two.
 */
async function noteDelegation(
  messenger: DelegationTransactionMessenger,
  transactionId: string,
  delegation: NembraPay['delegation'],
): Promise<void> {
  const record = findRecord(messenger, transactionId);
  if (!record?.relay) throw new Error('The payment has ended meanwhile');
  const noted = { ...record, nembraPay: { ...record.nembraPay, delegation } };
  messenger.call('TransactionController:updateTransaction', noted, 'The delegation of the payment');
  // The record is stored when this resolves.
  await messenger.call('TransactionController:noteRelaySubmission', transactionId, record.relay);
}

const findRecord = (messenger: DelegationTransactionMessenger, id: string): TransactionMeta | undefined =>
  messenger.call('TransactionController:getTransactions', { searchCriteria: { id } })[0];

/**
 * Whether another phone has made a payment that a service was to send with a delegation of this phone. The service can
 * then never send it.
 */
export async function isPaidElsewhere(
  messenger: DelegationTransactionMessenger,
  transactionId: string,
): Promise<boolean> {
  const delegation = findRecord(messenger, transactionId)?.nembraPay?.delegation;
  if (!delegation) return false;
  const { account, chainId, paymentId } = delegation;
  const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);
  const { number: block } = await getLatestBlock({ messenger, networkClientId });
  const environment = getDeleVantroEnvironment(Number(chainId));
  const state = { account, block, environment, messenger, networkClientId };
  // After the delegation's end, this phone may have used its payment id for an equal payment.
  const equal = messenger
    .call('TransactionController:getTransactions')
    .flatMap(({ nembraPay }) => (nembraPay?.delegation?.paymentId === paymentId ? nembraPay.delegation : []));
  const uses = await Promise.all(equal.map((own) => readUse(own, state)));
  return uses.every((use) => use === 'paidElsewhere');
}

function readCall({ to, value = '0x0', data }: Pick<NestedTransaction, 'to' | 'value' | 'data'>) {
  // A delegation without a target would allow any call.
  if (!to) throw new Error('A delegated call needs a target');
  return { to, value, data: normalizeCallData(data) };
}
