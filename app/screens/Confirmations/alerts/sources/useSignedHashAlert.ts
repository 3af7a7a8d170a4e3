import { ApprovalType } from '@nembra/primitives';
import { mayBeHash, type SignatureRequest } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getTypedData } from '../../typedData/permits';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * Wallets that are contracts take the hash of a payment, signed as a message, for their owner's word. The older wallets for
 * predictions are such, and whoever has the signature can empty them. Typed data make the same hash, and the newer wallets
 * take nothing else.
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
