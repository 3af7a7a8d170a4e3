import { type Hex, type NetworkConfiguration, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionEnvelopeType, TransactionType } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { QXM_ORIGIN } from '~/constants/origins';
import { addTransaction } from '~/util/transaction-controller';

/** An authorization for this address removes the account's delegation. */
export const EIP_7702_REVOKE_ADDRESS = ZERO_ADDRESS;

/**
 * Functions that upgrade an account on a network or revert it. Each resolves when its transaction is waiting for the
 * user's confirmation.
 */
export function useEIP7702Accounts({ rpcEndpoints, defaultRpcEndpointIndex }: NetworkConfiguration) {
  const networkClientId = rpcEndpoints[defaultRpcEndpointIndex]?.networkClientId ?? '';
  return useMemo(() => {
    async function authorize(from: Hex, address: Hex, type: TransactionType): Promise<void> {
      const { result } = await addTransaction(
        { from, to: from, type: TransactionEnvelopeType.setCode, authorizationList: [{ address }] },
        { networkClientId, type, origin: QXM_ORIGIN, isInternal: true },
      );
      // The confirmation screen and Activity show the outcome.
      result.catch(() => undefined);
    }
    return {
      upgradeAccount: (address: Hex, delegationAddress: Hex) =>
        authorize(address, delegationAddress, TransactionType.batch),
      downgradeAccount: (address: Hex) => authorize(address, EIP_7702_REVOKE_ADDRESS, TransactionType.revokeDelegation),
    };
  }, [networkClientId]);
}
