import { isValidSIWEOrigin } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { getSignInMessage } from '../../signatures/isSIWESignatureRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** A sign-in for another site than the one that asks hands that other account to the asker. */
export function useDomainMismatchAlerts(): Alert[] {
  const request = useSignatureRequest();
  const siwe = getSignInMessage(request);
  if (!request || !siwe) return [];
  const { origin = '', meta } = request.messageParams;
  const site = /^https?:\/\//.test(origin) ? origin : (originOf(meta?.url) ?? origin);
  if (isValidSIWEOrigin({ origin: site, siwe })) return [];
  return [
    {
      key: AlertKeys.DomainMismatch,
      field: RowAlertKey.RequestFrom,
      severity: Severity.Danger,
      title: strings('alert_system.domain_mismatch.title'),
      message: strings('alert_system.domain_mismatch.message'),
    },
  ];
}

function originOf(url = ''): string | undefined {
  try {
    return new URL(url).origin;
  } catch {
    return undefined;
  }
}
