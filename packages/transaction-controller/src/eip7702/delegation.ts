import { findKeyringOfAccount } from '@nembra/keyring-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import { getEIP7702ContractAddresses } from '../utils/flags';
import { getCode, type NetworkRequest } from '../utils/network';
import { DELEGATION_PREFIX, KEYRING_TYPES_SUPPORTING_7702 } from './constants';

const DELEGATED_CODE_LENGTH = 48;

/** The contract whose code the account runs, in lower case; undefined for a plain account or a contract. */
export async function getDelegationAddress(address: Hex, network: NetworkRequest): Promise<Hex | undefined> {
  const code = await getCode({ ...network, address });
  const lowerCode = code.toLowerCase();
  const isDelegated = code.length === DELEGATED_CODE_LENGTH && lowerCode.startsWith(DELEGATION_PREFIX);
  return isDelegated ? `0x${lowerCode.slice(DELEGATION_PREFIX.length)}` : undefined;
}

/** An account that delegates to an unknown contract has a `delegationAddress`, but `isSupported` is false. */
export async function isAccountUpgradedToEIP7702({
  address,
  chainId,
  publicKey,
  messenger,
  networkClientId,
}: NetworkRequest & { address: Hex; chainId: Hex; publicKey: string | undefined }): Promise<{
  delegationAddress: Hex | undefined;
  isSupported: boolean;
}> {
  const accepted = await getEIP7702ContractAddresses({ messenger, chainId, publicKey });
  const delegationAddress = await getDelegationAddress(address, { messenger, networkClientId });
  return { delegationAddress, isSupported: accepted.some((contract) => isSameHex(contract, delegationAddress)) };
}

/** Whether the account's keyring can sign authorizations. Hardware wallets and moxels cannot. */
export function doesAccountSupportEIP7702(messenger: TransactionControllerMessenger, address: Hex): boolean {
  const { keyrings } = messenger.call('KeyringController:getState');
  const keyring = findKeyringOfAccount(keyrings, address);
  return keyring !== undefined && KEYRING_TYPES_SUPPORTING_7702.includes(keyring.type);
}
