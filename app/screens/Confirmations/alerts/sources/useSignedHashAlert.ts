import { ApprovalType } from '@nembra/primitives';
import { mayBeHash } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { type Alert, AlertKeys, Severity } from '../types';

/**
 * Wallets that are contracts take the hash of a payment, signed as a message, for their owner's word. The older wallets for
 * predictions are such, and whoever has the signature can empty them.
 */
export function useSignedHashAlert(): Alert[] {
  const request = useSignatureRequest();
  if (request?.type !== ApprovalType.PersonalSign || !mayBeHash(request.messageParams.data)) return [];
  return [
    {
      key: AlertKeys.SignedHash,
      severity: Severity.Danger,
      title: strings('alert_system.signed_hash.title'),
      message: strings('alert_system.signed_hash.message'),
    },
  ];
}
