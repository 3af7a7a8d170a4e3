/*
 * Warns on the row of the requesting site when its trust state is malicious or suspicious. The
 * state comes from `useOriginTrustSignals`, while an effect asks the phishing controller for a new
 * scan of the same origin. The two are separate: the scan's promise is not awaited, and the alert
 * depends on the state alone.
 */
import { useEffect } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { withoutChannelPrefix } from '~/util/origins';
import { TrustSignalDisplayState } from '../../names/trustSignals';
import { useOriginTrustSignals } from '../../names/useOriginTrustSignals';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Warns of a malicious or suspicious site. */
export function useOriginTrustSignalAlerts(): Alert[] {
  const { origin } = useConfirmationRequest();
  const { state } = useOriginTrustSignals(origin);
  // Runs once for an origin and again only when it changes, not on each render.
  useEffect(() => {
    // The site was last scanned when it was connected, which may be long ago.
    if (origin) void EngineHolder.context.PhishingController.scanUrl(withoutChannelPrefix(origin));
  }, [origin]);

  const field = RowAlertKey.RequestFrom;
  if (state === TrustSignalDisplayState.Malicious) {
    return [
      {
        key: AlertKeys.OriginTrustSignalMalicious,
        field,
        severity: Severity.Danger,
        title: strings('alert_system.origin_trust.malicious_title'),
        message: strings('alert_system.origin_trust.malicious_message'),
      },
    ];
  }
  // Any other state, including one that is not yet known, gives no alert.
  if (state !== TrustSignalDisplayState.Warning) return [];
  return [
    {
      key: AlertKeys.OriginTrustSignalWarning,
      field,
      severity: Severity.Warning,
      title: strings('alert_system.origin_trust.warning_title'),
      message: strings('alert_system.origin_trust.warning_message'),
    },
  ];
}
