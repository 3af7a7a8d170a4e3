/*
 * Turns a delegation into EIP-712 typed data and has the keyring sign it, while its own state
 * stays empty. The injected lookup gives the manager contract for the chain, and that address
 * becomes part of what is signed.
 */
import { BaseController } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { createTypedMessageParams } from './typedData';
import type {
  DelegationControllerMessenger,
  DelegationControllerState,
  DelegationEnvironment,
  SignDelegationRequest,
} from './types';

export type DelegationControllerOptions = {
  messenger: DelegationControllerMessenger;
  state?: Partial<DelegationControllerState>;
  /** Throws on a chain without the delegation framework. */
  getDelegationEnvironment: (chainId: Hex) => DelegationEnvironment;
};

/** Signs delegations and stores none, as anyone who finds a signed one could use it. */
export class DelegationController extends BaseController<
  'DelegationController',
  DelegationControllerState,
  DelegationControllerMessenger
> {
  readonly #getDelegationEnvironment: DelegationControllerOptions['getDelegationEnvironment'];

  constructor({ messenger, getDelegationEnvironment }: DelegationControllerOptions) {
    super({ name: 'DelegationController', metadata: {}, messenger, state: {} });
    this.#getDelegationEnvironment = getDelegationEnvironment;
    messenger.registerMethodActionHandlers(this, ['signDelegation']);
  }

  async signDelegation({ chainId, delegation }: SignDelegationRequest): Promise<Hex> {
    // Runs before the keyring is called, so on an unsupported chain the promise rejects without
    // any signing request.
    const { DelegationManager: verifyingContract } = this.#getDelegationEnvironment(chainId);
    // The delegator is also the account that signs. The hex chain id becomes a number here: `0xa`
    // gives 10.
    const params = createTypedMessageParams({
      chainId: Number(chainId),
      from: delegation.delegator,
      delegation,
      verifyingContract,
    });
    return (await this.messenger.call('KeyringController:signTypedMessage', params, 'V4')) as Hex;
  }
}
