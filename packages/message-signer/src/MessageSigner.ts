/*
 * Checks who asks and for what, then borrows the seed of a phrase just long enough to turn it into
 * a hex string. A request passes the id and origin checks first, then the choice of method, and
 * only then reaches the keyring controller through the messenger. The class keeps nothing but that
 * messenger between calls.
 */
import type { HdKeyringV2 } from '@nembra/keyring-controller';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import { MESSAGE_SIGNER_MOXEL_ID, SIGNABLE_PREFIX } from './constants';
import { getPublicKey, signMessage } from './sign';
import type { MessageSignerMessenger, MessageSignerRequest, MoxelRequest } from './types';

/**
 * Signs the wallet's own messages with a key that is derived from a recovery phrase and belongs to no account. It takes
 * the place of a Moxel, and answers only the wallet.
 */
export class MessageSigner {
  readonly #messenger: MessageSignerMessenger;

  constructor({ messenger }: { messenger: MessageSignerMessenger }) {
    this.#messenger = messenger;
  }

  async handleRequest({ moxelId, origin, handler, request }: MoxelRequest): Promise<unknown> {
    if (moxelId !== MESSAGE_SIGNER_MOXEL_ID) throw new Error(`Moxel "${moxelId}" not found`);
    if (origin !== ORIGIN_NEMBRA || handler !== 'onRpcRequest') throw new Error('Only the wallet may ask this Moxel');
    const { method, params } = request as MessageSignerRequest;
    switch (method) {
      case 'getPublicKey':
        return this.#withSeed(params.entropySource, getPublicKey);
      case 'signMessage': {
        const { message } = params;
        if (!message.startsWith(SIGNABLE_PREFIX)) throw new Error('This Moxel does not sign such a text');
        return this.#withSeed(params.entropySource, (seed) => signMessage(seed, message));
      }
      default:
        throw new Error('This Moxel has no such method');
    }
  }

  /**
   * `use` must be synchronous: its string is ready before the `finally` block overwrites the seed,
   * whereas a promise would still be working when the bytes turn to zero. The wipe also happens
   * when `use` throws.
   */
  #withSeed(id: string, use: (seed: Uint8Array) => string): Promise<unknown> {
    return this.#messenger.call('KeyringController:withKeyringV2Unsafe', { id }, async ({ keyring }) => {
      const { seed } = keyring as HdKeyringV2;
      if (!seed) throw new Error('This keyring has no recovery phrase');
      try {
        return use(seed);
      } finally {
        seed.fill(0);
      }
    });
  }
}
