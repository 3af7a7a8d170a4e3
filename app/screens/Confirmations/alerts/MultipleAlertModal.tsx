/*
 * Shows one alert at a time and lets the user page to its neighbours in the list from the alerts
 * context. The selected key is the only local state; the index, the alert and both neighbours are
 * derived from it on every render. The header arrows and the modal's next action both work by
 * replacing that key, and the sheet closes once the key matches no alert.
 */
import { ButtonIcon, Icon, useTailwind } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../ConfirmationContext';
import { AlertModal } from './AlertModal';
import { useAlerts } from './AlertsContext';
import { getSeverityStyle } from './severity';
import type { Alert } from './types';

/** Opens at one alert and pages through all of them. */
export function MultipleAlertModal({ alertKey }: { alertKey: string }) {
  const { alerts, unconfirmedDangerAlerts, isAlertConfirmed } = useAlerts();
  const { showSheet } = useConfirmationContext();
  // Selected by key: the list may change under the sheet, and an acknowledgement must not move to another alert.
  const [selectedKey, select] = useState(alertKey);
  // For a key that has left the list this is -1, and `alerts[-1]` is undefined, so a vanished
  // alert and a wrong key take the same path below.
  const index = alerts.findIndex(({ key }) => key === selectedKey);
  const alert = alerts[index];

  // Closing the sheet updates state outside this component, which must not happen during render,
  // so render returns null and the effect closes it.
  useEffect(() => {
    if (!alert) showSheet(null);
  }, [alert, showSheet]);

  if (!alert) return null;
  // Offered only after the shown alert is confirmed. It is the first danger alert still open,
  // which need not be the neighbour that the arrows lead to.
  const unread = isAlertConfirmed(alert.key) ? unconfirmedDangerAlerts[0] : undefined;
  return (
    <AlertModal
      alert={alert}
      onNext={unread && (() => select(unread.key))}
      headerAccessory={
        alerts.length > 1 ? (
          <PageNavigation alert={alert} previous={alerts[index - 1]} next={alerts[index + 1]} onSelect={select} />
        ) : undefined
      }
    />
  );
}

function PageNavigation({
  alert,
  previous,
  next,
  onSelect,
}: {
  alert: Alert;
  /**
   * Undefined at the first alert. The empty flex box still takes its share of the row, which keeps
   * the icon centred.
   */
  previous?: Alert;
  next?: Alert;
  onSelect: (key: string) => void;
}) {
  const tw = useTailwind();
  const { icon, iconName } = getSeverityStyle(alert.severity);
  return (
    <View style={tw('min-h-10 flex-row items-center self-stretch')}>
      <View style={tw('flex-1 items-start')}>
        {previous ? (
          <ButtonIcon
            iconName="ArrowLeft"
            accessibilityLabel={strings('alert_system.alert_modal.previous')}
            onPress={() => onSelect(previous.key)}
            testID="alert-button-icon-arrow-left"
          />
        ) : null}
      </View>
      <Icon name={iconName} size="xl" color={icon} testID="multiple-alert-modal-icon" />
      <View style={tw('flex-1 items-end')}>
        {next ? (
          <ButtonIcon
            iconName="ArrowRight"
            accessibilityLabel={strings('alert_system.alert_modal.next')}
            onPress={() => onSelect(next.key)}
            testID="alert-button-icon-arrow-right"
          />
        ) : null}
      </View>
    </View>
  );
}
