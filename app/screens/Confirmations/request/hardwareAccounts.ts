import { KeyringTypes } from '@nembra/keyring-controller';
import { isHardwareAccount } from '~/util/address';
import { useConfirmationRequest } from './useConfirmationRequest';

export const useIsConfirmationFromLedgerAccount = () => useIsSignedBy(KeyringTypes.ledger);
export const useIsConfirmationFromQrAccount = () => useIsSignedBy(KeyringTypes.qr);

function useIsSignedBy(keyringType: string): boolean {
  const { from } = useConfirmationRequest();
  return from !== undefined && isHardwareAccount(from, [keyringType]);
}
