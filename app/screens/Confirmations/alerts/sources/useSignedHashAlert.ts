import { ApprovalType } from '@nembra/primitives';
import { mayBeHash, type SignatureRequest } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * Warns of signing a hash for a contract wallet. Such wallets, the older prediction wallets among them, accept a
 * payment's hash signed as a message as their owner's consent, and the signature can empty them. Typed data give the
 * same hash; newer prediction wallets accept only those.
 */
export function useSignedHashAlert(): Alert[] {
  if (!isForSmartWallet(useSignatureRequest())) return [];
  return [
    {
      key: AlertKeys.SignedHash,
      severity: Severity.Danger,
      title: strings('alert_system.signed_hash.title'),
      message: strings('alert_system.signed_hash.message'),
    },
  ];
}

function isForSmartWallet(request: SignatureRequest | undefined): boolean {
  if (request?.type === ApprovalType.PersonalSign) return mayBeHash(request.messageParams.data);
  const { domain, primaryType } = getTypedData(request) ?? {};
  if (primaryType === 'Batch') return domain?.name === 'DepositWallet';
  return primaryType === 'SafeTx' || primaryType === 'SafeMessage';
}
