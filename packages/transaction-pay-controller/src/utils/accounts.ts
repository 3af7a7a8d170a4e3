import { type Hex, isSameHex } from '@nembra/primitives';
import { KEYRING_TYPES_SUPPORTING_7702 } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';

/**
 * Whether the wallet can sign EIP-7702 authorizations for an account. Hardware wallets cannot, and an unknown account
 * counts as one that cannot.
 */
export const accountSupports7702 = (messenger: TransactionPayControllerMessenger, address: Hex): boolean =>
  messenger
    .call('KeyringController:getState')
    .keyrings.some(
      ({ accounts, type }) =>
        KEYRING_TYPES_SUPPORTING_7702.some((supported) => supported === type) &&
        accounts.some((account) => isSameHex(account as Hex, address)),
    );
