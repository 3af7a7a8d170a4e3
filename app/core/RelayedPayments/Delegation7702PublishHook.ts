import {
  ANY_BENEFICIARY,
  createCaveatBuilder,
  createDelegation,
  type DelegationEnvironment,
  type Execution,
  encodeRedeemDelegations,
  exactExecution,
  getDelegationHash,
  limitedCalls,
  specificActionERC20TransferBatch,
  timestamp,
  type UnsignedDelegation,
  uniqueId,
} from '@nembra/delegation-controller';
import { type Hex, toHex } from '@nembra/primitives';
import {
  type AtomicBatchSupport,
  type GasFeeToken,
  NoLongerDueError,
  type PublishHook,
  type RelaySubmission,
  type TransactionMeta,
} from '@nembra/transaction-controller';
import { createProjectLogger } from '~/util/logger';
import { findDelegationEnvironment, generateTransferData, getVigiloClient } from '~/util/transactions';
import { getLatestBlock } from './askNode';
import { buildAuthorizationList, type DelegationSigner, signDelegation } from './delegationPieces';
import { RelayUnavailableError } from './errors';
import { followDelegation } from './followDelegation';
import { getSelectedGasFeeToken } from './gasFeeToken';
import { createPaymentId, isDelegationUsed, isIdUsed, readUse, takeTurn } from './paymentIds';
import type { PublishHooksMessenger } from './types';

const log = createProjectLogger('delegation-publish-hook');

const EMPTY_CALL_DATA: Hex = '0x';

/**
 * Relays send within seconds. Until the delegation expires, a payment that was not sent cannot be called failed, so
 * this must be short.
 */
const VALID_FOR_SECONDS = 180;
/**
 * The expiry is rounded up to this span, so that two phones that are asked at about the same time build the same
 * delegation.
 */
const COMMON_SECONDS = 60;

type Terms = {
  block: { number: Hex; timestamp: number };
  environment: DelegationEnvironment;
  transactionMeta: TransactionMeta;
  gasFeeToken: GasFeeToken | undefined;
  expiresAt: number;
};

/** A form of the delegation that the account has not used. Where the chain knows payment ids, it has one. */
type Variant = { delegation: UnsignedDelegation; hash: Hex; paymentId?: Hex };

export type Delegation7702PublishHookOptions = {
  isAtomicBatchSupported: (request: { address: Hex; chainIds: Hex[] }) => Promise<AtomicBatchSupport[]>;
  messenger: PublishHooksMessenger;
  signer: DelegationSigner;
  signal: AbortSignal;
};

/**
 * Lets a relay send a transaction for an account, which pays the fee in a token or not at all. The account signs a
 * delegation that allows this one payment, once, and only for a few minutes.
 */
export class Delegation7702PublishHook {
  readonly #options: Delegation7702PublishHookOptions;

  constructor(options: Delegation7702PublishHookOptions) {
    this.#options = options;
  }

  getHook(): PublishHook {
    return async (transactionMeta, _rawTx, lookAgain) => {
      try {
        return await this.#publish(transactionMeta, lookAgain);
      } catch (error) {
        log('Failed to publish through a delegation', transactionMeta.id, error);
        throw error;
      }
    };
  }

  async #publish(transactionMeta: TransactionMeta, lookAgain: () => Promise<void>): ReturnType<PublishHook> {
    const { messenger, signal, signer } = this.#options;
    const { id, chainId, isExternalSign, networkClientId, txParams } = transactionMeta;
    // Without a target, the delegation would allow any call, and a relay could take everything.
    if (!isExternalSign || !txParams.to) return undefined;
    const gasFeeToken = getSelectedGasFeeToken(transactionMeta);
    if (!gasFeeToken && !transactionMeta.isGasFeeSponsored) return undefined;

    const environment = findDelegationEnvironment(Number(chainId));
    const relay = getVigiloClient();
    // A cached answer does not say whether the relay is available now.
    relay.refresh();
    const isLive = await relay.isSupported(chainId, 'relayTransactions').catch(() => false);
    if (!environment || !isLive) throw new RelayUnavailableError();

    const [support] = await this.#options.isAtomicBatchSupported({ address: txParams.from, chainIds: [chainId] });
    if (!support || (support.delegationAddress && !support.isSupported)) throw new RelayUnavailableError();

    const block = await getLatestBlock({ messenger, networkClientId });
    const expiresAt = Math.ceil((block.timestamp + VALID_FOR_SECONDS) / COMMON_SECONDS) * COMMON_SECONDS;
    const terms = { block, environment, transactionMeta, gasFeeToken, expiresAt };
    // A payment that another phone has made before this block has used its id, and this one gets the next. So look for
    // such a payment once more.
    const [{ delegation, hash, paymentId }] = await Promise.all([this.#takeUnusedDelegation(terms), lookAgain()]);
    const executions = buildExecutions(transactionMeta, gasFeeToken);
    const authorizationList = await buildAuthorizationList(transactionMeta, support, signer);
    const signed = await signDelegation(chainId, delegation, signer);

    const submission: RelaySubmission = {
      by: 'delegation',
      time: Date.now(),
      delegation: { hash, paymentId, fromBlock: block.number, expiresAt, isUpgrade: !support.isSupported },
    };
    await messenger.call('TransactionController:noteRelaySubmission', id, submission);
    const uuid = await relay
      .submitRelayTransaction({
        chainId,
        to: environment.DelegationManager,
        data: encodeRedeemDelegations([[signed]], [executions]),
        authorizationList,
      })
      .then((answer) => answer.uuid)
      // The relay has the delegation, whatever it answers. Only the chain shows the outcome.
      .catch((error) => log('The relay gave no good answer', id, error));
    if (!uuid) await this.#checkNotPaidElsewhere({ hash, paymentId }, terms);
    const handedOver = { ...submission, isHandedOver: true, ...(uuid && { uuid }) };
    await messenger
      .call('TransactionController:noteRelaySubmission', id, handedOver)
      // The disk may be full. If this counted as a failure, the user would pay again.
      .catch((error) => log('A payment is on its way, and its record does not say so', id, error));

    const transactionHash = await followDelegation(
      { ...transactionMeta, relay: handedOver },
      { messenger, networkClientId, signal },
    );
    return { transactionHash };
  }

  /**
   * Reserves the first form of the delegation that the account has not used. Another phone with the same request finds
   * the same payment id, and the contracts accept it only once. Without ids, that holds only for equal delegations.
   */
  async #takeUnusedDelegation(terms: Terms): Promise<Variant> {
    const { block, environment, expiresAt, transactionMeta } = terms;
    const { chainId, networkClientId, purpose, txParams } = transactionMeta;
    const { messenger } = this.#options;
    const hasIds = environment.caveatEnforcers.IdEnforcer !== undefined;
    const { from, to = '', value = '0x0' } = txParams;
    const asked = purpose ?? [to, BigInt(value), normalizeCallData(txParams.data)].join();
    const build = (turn: number): Variant => {
      const paymentId = hasIds ? createPaymentId({ account: from, chainId, purpose: asked }, turn) : undefined;
      const delegation = this.#buildDelegation(terms, paymentId, toHex(hasIds ? 0 : turn));
      return { delegation, hash: getDelegationHash(delegation), paymentId };
    };
    const getMark = (turn: number) => {
      const { hash, paymentId } = build(turn);
      return paymentId ?? hash;
    };
    const state = { account: from, block: block.number, environment, messenger, networkClientId };
    const isUsed = (mark: Hex) => (hasIds ? isIdUsed(mark, state) : isDelegationUsed(mark, state));
    const transactions = messenger.call('TransactionController:getTransactions');
    return build(await takeTurn({ expiresAt, getMark, isUsed, now: block.timestamp, transactions }));
  }

  /** A relay that refuses the payment may do so because another phone has just made it. */
  async #checkNotPaidElsewhere(
    delegation: Pick<Variant, 'hash' | 'paymentId'>,
    { environment, transactionMeta: { networkClientId, txParams } }: Terms,
  ): Promise<void> {
    const network = { messenger: this.#options.messenger, networkClientId };
    const use = await getLatestBlock(network)
      .then(({ number }) => readUse(delegation, { ...network, account: txParams.from, block: number, environment }))
      .catch((error) => log('The chain does not tell yet what became of a payment', error));
    if (use === 'paidElsewhere') throw new NoLongerDueError('paid');
  }

  #buildDelegation(
    { environment, transactionMeta: { txParams }, gasFeeToken, expiresAt }: Terms,
    paymentId: Hex | undefined,
    salt: Hex,
  ): UnsignedDelegation {
    const { from, value = '0x0' } = txParams;
    const to = txParams.to as Hex;
    const data = normalizeCallData(txParams.data);
    const builder = createCaveatBuilder(environment);
    if (gasFeeToken) {
      const { tokenAddress, recipient, amount } = gasFeeToken;
      builder.addCaveat(specificActionERC20TransferBatch, tokenAddress, recipient, amount, to, value, data);
    } else {
      builder.addCaveat(exactExecution, to, value, data);
    }
    if (paymentId) builder.addCaveat(uniqueId, paymentId);
    const caveats = builder.addCaveat(timestamp, 0, expiresAt).addCaveat(limitedCalls, 1).build();
    log('Caveats', caveats.length);
    return createDelegation({ from, to: ANY_BENEFICIARY, caveats, salt });
  }
}

/** Returns the transaction's own call, followed by the payment of the fee. */
function buildExecutions({ txParams }: TransactionMeta, gasFeeToken: GasFeeToken | undefined): Execution[] {
  const own: Execution = {
    target: txParams.to as Hex,
    value: BigInt(txParams.value ?? 0),
    callData: normalizeCallData(txParams.data),
  };
  if (!gasFeeToken) return [own];
  const { tokenAddress, recipient, amount } = gasFeeToken;
  const callData = generateTransferData('transfer', { toAddress: recipient, amount }) as Hex;
  return [own, { target: tokenAddress, value: 0n, callData }];
}

/** Returns the data in lower case, with the prefix and whole bytes. */
export function normalizeCallData(data: string | undefined): Hex {
  const body = (data ?? '').toLowerCase().replace(/^0x/, '');
  if (!body) return EMPTY_CALL_DATA;
  return `0x${body.length % 2 === 1 ? '0' : ''}${body}`;
}
