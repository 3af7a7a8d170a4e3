import { KeyringTypes } from '@nembra/keyring-controller';
import { type InternalAccount, isEvmAccountType } from '@nembra/primitives';
import type { ProofOfOwnershipServiceMessenger } from './types';

/** Keyrings that sign without the user. A hardware device must never be asked for a proof. */
const SILENT_KEYRINGS: readonly string[] = [KeyringTypes.hd, KeyringTypes.simple];

const NONCE = /^[\w-]{8,128}$/;

/** Whether an account can sign without the user. */
export function canProveOwnership({ type, metadata }: InternalAccount): boolean {
  return isEvmAccountType(type) && SILENT_KEYRINGS.includes(metadata.keyring.type);
}

/** Creates proofs that the wallet has an account's key. */
export class ProofOfOwnershipService {
  readonly #messenger: ProofOfOwnershipServiceMessenger;

  constructor({ messenger }: { messenger: ProofOfOwnershipServiceMessenger }) {
    this.#messenger = messenger;
    messenger.registerMethodActionHandlers(this, ['sign']);
  }

  async sign(account: InternalAccount, nonce: string): Promise<string> {
    if (!canProveOwnership(account)) throw new Error('This account cannot prove itself silently');
    const data = createProofMessage({ address: account.address, nonce });
    return this.#messenger.call('KeyringController:signPersonalMessage', { from: account.address, data });
  }
}

/**
 * Only the nonce comes from the back end, and it must be a single word: with a longer text, the back end could have the
 * user sign in somewhere else.
 */
export function createProofMessage({ address, nonce }: { address: string; nonce: string }): string {
  if (!NONCE.test(nonce)) throw new Error('A nonce is a single word');
  return `This wallet proves to Nembra that it holds this account. It allows nothing else.\n\nAccount: ${address.toLowerCase()}\nNonce: ${nonce}`;
}
