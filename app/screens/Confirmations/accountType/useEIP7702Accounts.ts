/*
 * Builds the transactions that set or revoke an account's delegation and hands them over for
 * confirmation. Both actions share delegate and differ in the address and the transaction type.
 */
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { TransactionEnvelopeType, TransactionType } from '@nembra/transaction-controller';
import { QXM_ORIGIN } from '~/constants/origins';
import { addTransaction } from '~/util/transaction-controller';
import { EIP_7702_REVOKE_ADDRESS } from './readAccountTypeChange';

/** Makes an account a smart account on one network, or a standard one again. The user confirms either like any transaction. */
export function useEIP7702Accounts({
  rpcEndpoints,
  defaultRpcEndpointIndex,
}: Pick<NetworkConfiguration, 'rpcEndpoints' | 'defaultRpcEndpointIndex'>) {
  async function delegate(account: Hex, address: Hex, type: TransactionType): Promise<void> {
    const endpoint = rpcEndpoints[defaultRpcEndpointIndex];
    // An index outside the list yields undefined, so this stops before a transaction is created.
    if (!endpoint) throw new Error('The network has no node');
    // The account calls itself without data, so readAccountTypeChange reports the change as
    // standing alone. The authorization carries no signature yet, which marks it there as the
    // account's own.
    await addTransaction(
      { from: account, to: account, type: TransactionEnvelopeType.setCode, authorizationList: [{ address }] },
      { networkClientId: endpoint.networkClientId, origin: QXM_ORIGIN, isInternal: true, type },
    );
  }
  return {
    downgradeAccount: (account: Hex) => delegate(account, EIP_7702_REVOKE_ADDRESS, TransactionType.revokeDelegation),
    upgradeAccount: (account: Hex, delegationAddress: Hex) =>
      delegate(account, delegationAddress, TransactionType.batch),
  };
}
