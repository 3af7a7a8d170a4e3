import type { Hex, TypedDataDefinition } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import type { PredictSigner } from '../types/signer';

/** For tests: a new owner who signs everything at once. */
export function createTestOwner() {
  const account = privateKeyToAccount(generatePrivateKey());
  const signer: PredictSigner = {
    address: account.address,
    signTypedMessage: async ({ data }) => account.signTypedData(data as unknown as TypedDataDefinition),
    signPersonalMessage: ({ data }) => account.signMessage({ message: { raw: data as Hex } }),
  };
  return { account, signer };
}
