import { ApprovalType } from '@nembra/primitives';
import { holdsRewardsMessage } from '@nembra/rewards-controller';
import { decodeMessage, isValidSIWEOrigin } from '@nembra/signature-controller';
import { strings } from '~/locales/i18n';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Warns of a sign-in message for another site: its signature would let the asking site sign in there as the user. */
export function useDomainMismatchAlerts(): Alert[] {
  const request = useSignatureRequest();
  if (request?.type !== ApprovalType.PersonalSign) return [];
  const { data, origin = '', meta, siwe, signInSites } = request.messageParams;
  const asker = /^https?:\/\//.test(origin) ? origin : (originOf(meta?.url) ?? origin);
  const alerts: Alert[] = [];
  if (!signInSites.every((site) => isValidSIWEOrigin({ origin: asker, siwe: site }))) {
    alerts.push({
      key: AlertKeys.DomainMismatch,
      field: RowAlertKey.RequestFrom,
      severity: Severity.Danger,
      title: strings('alert_system.domain_mismatch.title'),
      message: strings('alert_system.domain_mismatch.message'),
    });
  }
  // The wallet signs rewards messages without a request, so one that is requested comes from elsewhere.
  if (holdsRewardsMessage(decodeMessage(data) ?? '')) {
    alerts.push({
      key: AlertKeys.RewardsSignIn,
      field: RowAlertKey.RequestFrom,
      severity: Severity.Danger,
      title: strings('alert_system.rewards_sign_in.title'),
      message: strings('alert_system.rewards_sign_in.message'),
    });
  }
  if (signInSites.length > 0 && !siwe) {
    alerts.push({
      key: AlertKeys.MalformedSignIn,
      severity: Severity.Warning,
      title: strings('alert_system.malformed_sign_in.title'),
      message: strings('alert_system.malformed_sign_in.message'),
    });
  }
  return alerts;
}

function originOf(url = ''): string | undefined {
  try {
    return new URL(url).origin;
  } catch {
    return undefined;
  }
}
