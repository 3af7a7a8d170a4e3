/*
 * Draws the sheet that explains a single alert. Its colors and icon follow from the severity, its
 * body from the alert's content or, without that, from AlertText. The acknowledgement is not kept
 * here but in the alerts context, by the alert's key, so it outlives the sheet and counts towards
 * what still has to be confirmed.
 */
import {
  type BottomSheetRef,
  Button,
  FontWeight,
  Icon,
  Text,
  TextOrChildren,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { strings } from '~/locales/i18n';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';
import { AlertModalSelectorsIDs } from '../testIds';
import { isAcknowledgeable, useAlerts } from './AlertsContext';
import { getSeverityStyle } from './severity';
import type { Alert } from './types';

/** Explains one alert and lets the user acknowledge a danger. `onNext` opens the next unread alert. */
export function AlertModal({
  alert,
  headerAccessory,
  onNext,
}: {
  alert: Alert;
  /**
   * Takes the place of the severity icon above the title; the title stays.
   */
  headerAccessory?: ReactNode;
  /**
   * When given, the button calls this and does not close the sheet, so the caller decides what is
   * shown next. Without it, the button closes the sheet through the ref.
   */
  onNext?: () => void;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const sheet = useRef<BottomSheetRef>(null);
  const { isAlertConfirmed, setAlertConfirmed } = useAlerts();
  // The style holds names of theme colors. The background has to be looked up in colors, while the
  // icon takes its name directly.
  const { background, icon, iconName } = getSeverityStyle(alert.severity);
  const title = alert.title ?? strings('alert_system.alert_modal.title');
  // Read from the context on each render, so the checkbox toggles from the stored value: a second
  // press withdraws the acknowledgement. Blocking alerts and those below danger get no checkbox.
  const isConfirmed = isAlertConfirmed(alert.key);

  const header = (
    <View style={tw('items-center gap-3 px-6 py-4')}>
      {headerAccessory ?? <Icon name={iconName} size="xl" color={icon} testID="alert-modal-icon" />}
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="text-center">
        {title}
      </Text>
    </View>
  );
  return (
    <ConfirmationSheet ref={sheet} title={title} header={header} testID={AlertModalSelectorsIDs.CONTAINER}>
      <View style={tw('gap-4')}>
        <View style={[tw('gap-2 rounded-xl p-4'), { backgroundColor: colors[background] }]}>
          {alert.content ?? <AlertText message={alert.message} alertDetails={alert.alertDetails} />}
        </View>
        {isAcknowledgeable(alert) ? (
          <Checkbox
            label={strings('alert_system.confirm_modal.checkbox_label')}
            isChecked={isConfirmed}
            onPress={() => setAlertConfirmed(alert.key, !isConfirmed)}
            testID={AlertModalSelectorsIDs.ALERT_MODAL_CHECKBOX}
          />
        ) : null}
        <Button
          size="lg"
          isFullWidth
          onPress={onNext ?? (() => sheet.current?.onCloseBottomSheet())}
          testID={AlertModalSelectorsIDs.GOT_IT_BUTTON}
        >
          {strings('controls.got_it')}
        </Button>
      </View>
    </ConfirmationSheet>
  );
}

/**
 * The details double as React keys, so duplicates are dropped first: ['a', 'b', 'a'] gives two
 * lines, a and b, in order of first appearance. Without details the heading above them is left out
 * too.
 */
export function AlertText({ message, alertDetails = [] }: Pick<Alert, 'message' | 'alertDetails'>) {
  return (
    <>
      <TextOrChildren>{message}</TextOrChildren>
      {alertDetails.length > 0 ? (
        <Text fontWeight={FontWeight.Bold}>{strings('alert_system.alert_modal.alert_details')}</Text>
      ) : null}
      {[...new Set(alertDetails)].map((detail) => (
        <Text key={detail} twClassName="pl-2">{`• ${detail}`}</Text>
      ))}
    </>
  );
}
