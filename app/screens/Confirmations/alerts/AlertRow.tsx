/*
 * Places alerts next to the row they concern. FieldAlerts both shows the alerts of its field and
 * reports the field as drawn, which keeps them out of the banner's stray alerts; a tap on one
 * opens its explanation in the confirmation's sheet slot.
 */
import { FontWeight, Icon, Text, type TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useLayoutEffect } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../ConfirmationContext';
import { InfoRow, type InfoRowProps } from '../rows/InfoRow';
import { useAlerts } from './AlertsContext';
import { MultipleAlertModal } from './MultipleAlertModal';
import { getSeverityStyle } from './severity';
import type { Alert, RowAlertKey } from './types';

/**
 * The testID goes to the outer view, so it covers the row together with its alerts.
 */
export function AlertRow({ field, testID, ...row }: InfoRowProps & { field: RowAlertKey }) {
  return (
    <View testID={testID}>
      <InfoRow {...row} />
      <FieldAlerts field={field} />
    </View>
  );
}

/**
 * Usable without AlertRow, for places that draw a field in some other form.
 */
export function FieldAlerts({ field }: { field: RowAlertKey }) {
  const { fieldAlerts, noteRow } = useAlerts();
  // noteRow returns its own undo, which React runs on unmount. A layout effect registers the field
  // before the screen is painted, so the alert does not flash in the banner first.
  useLayoutEffect(() => noteRow(field), [noteRow, field]);
  return fieldAlerts
    .filter((alert) => alert.field === field)
    .map((alert) => <InlineAlert key={alert.key} alert={alert} />);
}

/** Names the problem in a few words; a tap explains it. */
function InlineAlert({ alert }: { alert: Alert }) {
  const tw = useTailwind();
  const { showSheet } = useConfirmationContext();
  const { icon, iconName } = getSeverityStyle(alert.severity);
  return (
    <Touchable
      accessibilityRole="button"
      drawnSize={32}
      onPress={() => showSheet(<MultipleAlertModal alertKey={alert.key} />)}
      style={tw('min-h-8 flex-row items-center gap-2')}
      testID={`inline-alert-${alert.key}`}
    >
      <Icon name={iconName} size="sm" color={icon} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={icon as TextColor} twClassName="shrink">
        {alert.title ?? strings('alert_system.alert_modal.title')}
      </Text>
      <Icon name="ArrowRight" size="sm" color={icon} />
    </Touchable>
  );
}
