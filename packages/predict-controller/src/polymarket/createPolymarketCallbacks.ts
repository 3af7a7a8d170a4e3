/*
 * Wraps the deposit wallet functions for the payment code, which knows an owner's address but has
 * no signer for it. The keyring comes without an address, and each batch completes it with the
 * `eoa` it is given.
 */
import type { Hex } from '@nembra/primitives';
import type { PredictSigner } from '../types/signer';
import { readAccountState } from './accountState';
import { type DepositWalletCall, runDepositWalletBatch } from './depositWallet';
import { resolveDepositWalletAddress } from './depositWalletAddress';

/** What the payment code needs to know of trading wallets. */
export const createPolymarketCallbacks = (keyring: Omit<PredictSigner, 'address'>) => ({
  getDepositWalletAddress: ({ eoa }: { eoa: Hex }): Promise<Hex> => resolveDepositWalletAddress({ ownerAddress: eoa }),

  ownsDepositWallet: async ({ eoa }: { eoa: Hex }): Promise<boolean> =>
    (await readAccountState({ ownerAddress: eoa })).walletType === 'deposit-wallet',

  // `isFollowed` makes the promise stay open until the batch is found, has failed or can no longer
  // arrive, which may take minutes.
  submitDepositWalletBatch: async ({
    eoa,
    depositWallet: walletAddress,
    calls,
  }: {
    eoa: Hex;
    depositWallet: Hex;
    calls: DepositWalletCall[];
  }): Promise<{ sourceHash: Hex }> => ({
    sourceHash: await runDepositWalletBatch({
      signer: { ...keyring, address: eoa },
      walletAddress,
      calls,
      isFollowed: true,
    }),
  }),
});
