import { hashDelegationContract } from '@nembra/transaction-controller';
import { secp256k1 } from '@noble/curves/secp256k1';
import { hexToBytes, toHex } from 'viem/utils';
import { networks } from '../../chain/networks';
import { BATCH_EXECUTOR } from '../../chain/tokens';

// A public test key. The local value of the build setting `eip7702PublicKey` belongs to it.
const SIGNING_KEY = '7702'.repeat(16);

/** For each chain id, the contracts that accounts may delegate to, with the signature that the wallet checks. */
export const delegationContracts = Object.fromEntries(
  networks.map(({ chainId }) => {
    const hash = hashDelegationContract({ address: BATCH_EXECUTOR, chainId: toHex(chainId) });
    const signature = secp256k1.sign(hexToBytes(hash), SIGNING_KEY);
    const recoveryByte = (27 + signature.recovery).toString(16);
    return [toHex(chainId), [{ address: BATCH_EXECUTOR, signature: `0x${signature.toCompactHex()}${recoveryByte}` }]];
  }),
);
