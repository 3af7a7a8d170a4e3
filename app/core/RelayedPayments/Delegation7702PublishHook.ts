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
} from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import type { GasFeeToken, PublishHook, RelaySubmission, TransactionMeta } from '@nembra/transaction-controller';
import { createProjectLogger } from '~/util/logger';
import { findDelegationEnvironment, generateTransferData, getVigiloClient } from '~/util/transactions';
import { getLatestBlock } from './askNode';
import { buildAuthorizationList, type DelegationSigner, signDelegation } from './delegationPieces';
import { RelayUnavailableError } from './errors';
import { followDelegation } from './followDelegation';
import { getSelectedGasFeeToken } from './gasFeeToken';
import { type DelegationContext, findDelegationSupport } from './gasless';
import type { PublishHooksMessenger } from './types';

const log = createProjectLogger('delegation-publish-hook');

const EMPTY_CALL_DATA: Hex = '0x';

/**
 * Relays send within seconds. Until the delegation expires, a payment that was not sent cannot be called failed, so
 * this must be short.
 */
const VALID_FOR_SECONDS = 180;

type Terms = {
  environment: DelegationEnvironment;
  transactionMeta: TransactionMeta;
  gasFeeToken: GasFeeToken | undefined;
  expiresAt: number;
};

export type Delegation7702PublishHookOptions = DelegationContext & {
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
    return async (transactionMeta) => {
      try {
        return await this.#publish(transactionMeta);
      } catch (error) {
        log('Failed to publish through a delegation', transactionMeta.id, error);
        throw error;
      }
    };
  }

  async #publish(transactionMeta: TransactionMeta): ReturnType<PublishHook> {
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
    // Only the upgrade of the account needs the nonce, but a later question would delay the payment.
    const nextNonce = signer.getNextNonce(txParams.from, networkClientId);
    nextNonce.catch(() => undefined);
    const [support, block] = await Promise.all([
      findDelegationSupport({ chainId, from: txParams.from, type: transactionMeta.type }, this.#options),
      getLatestBlock({ messenger, networkClientId }),
    ]);
    if (!environment || !support) throw new RelayUnavailableError();

    const expiresAt = block.timestamp + VALID_FOR_SECONDS;
    const delegation = buildDelegation({ environment, transactionMeta, gasFeeToken, expiresAt });
    const executions = buildExecutions(transactionMeta, gasFeeToken);
    const authorizationList = await buildAuthorizationList(transactionMeta, support, {
      ...signer,
      getNextNonce: () => nextNonce,
    });
    const signed = await signDelegation(chainId, delegation, signer);

    const submission: RelaySubmission = {
      by: 'delegation',
      time: Date.now(),
      delegation: {
        hash: getDelegationHash(delegation),
        fromBlock: block.number,
        expiresAt,
        isUpgrade: !support.isSupported,
      },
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
}

function buildDelegation({
  environment,
  transactionMeta: { txParams },
  gasFeeToken,
  expiresAt,
}: Terms): UnsignedDelegation {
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
  const caveats = builder.addCaveat(timestamp, 0, expiresAt).addCaveat(limitedCalls, 1).build();
  return createDelegation({ from, to: ANY_BENEFICIARY, caveats });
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
