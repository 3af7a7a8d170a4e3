/*
 * Asks for an explicit acknowledgement before the request is confirmed. The message is built from
 * the reason of the security response and the amount at risk, and the user can reject, go to the
 * alert itself, or tick the checkbox and confirm. The confirm button combines that tick with the
 * live state of the alerts and of the footer's own condition, so it can become disabled again
 * while the sheet is open.
 */
import { Button, ButtonRow, Text, TextButton, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { Reason } from '~/constants/securityAlerts';
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useCanConfirm } from '../../footer/useCanConfirm';
import { ConfirmationSheet } from '../../sheets/ConfirmationSheet';
import { AlertModalSelectorsIDs } from '../../testIds';
import { useAlerts } from '../AlertsContext';
import { MultipleAlertModal } from '../MultipleAlertModal';
import { AlertKeys } from '../types';
import { getBlockaidConfirmModalMessage } from './texts';
import { useAmountAtRisk } from './useAmountAtRisk';
import { useSecurityAlertResponse } from './useSecurityAlertResponse';

/** The last confirmation before a request known as theft is signed. */
export function ConfirmAlertModal() {
  const tw = useTailwind();
  const { confirm, reject, showSheet } = useConfirmationContext();
  const { hasBlockingAlerts, unconfirmedDangerAlerts } = useAlerts();
  // Without a response the generic reason applies, and the message falls back to its general
  // wording.
  const reason = useSecurityAlertResponse().securityAlertResponse?.reason ?? Reason.other;
  const amount = useAmountAtRisk(reason);
  const canConfirm = useCanConfirm();
  // Belongs to this mount only: a sheet that is mounted anew starts unticked, so the
  // acknowledgement has to be given again.
  const [isChecked, setIsChecked] = useState(false);
  return (
    <ConfirmationSheet title={strings('alert_system.confirm_modal.title')}>
      <View style={tw('gap-4')}>
        <Text>{getBlockaidConfirmModalMessage(reason, amount)}</Text>
        <TextButton
          twClassName="self-start"
          onPress={() => showSheet(<MultipleAlertModal alertKey={AlertKeys.Blockaid} />)}
        >
          {strings('alert_system.review_alerts')}
        </TextButton>
        <View style={tw('rounded-xl bg-error-muted px-4 py-2')}>
          <Checkbox
            label={strings('alert_system.confirm_modal.checkbox_label')}
            isChecked={isChecked}
            onPress={() => setIsChecked(!isChecked)}
            testID={AlertModalSelectorsIDs.CONFIRM_ALERT_CHECKBOX}
          />
        </View>
        <ButtonRow>
          <Button size="lg" isFullWidth onPress={reject}>
            {strings('confirm.reject')}
          </Button>
          <Button
            size="lg"
            variant="secondary"
            isDanger
            isFullWidth
            isDisabled={!isChecked || !canConfirm || hasBlockingAlerts || unconfirmedDangerAlerts.length > 0}
            onPress={() => {
              // The sheet is cleared before confirming. In the reverse order, this call would also
              // clear a sheet that `confirm` had just opened.
              showSheet(null);
              confirm();
            }}
            testID={AlertModalSelectorsIDs.CONFIRM_ALERT_BUTTON}
          >
            {strings('confirm.confirm')}
          </Button>
        </ButtonRow>
      </View>
    </ConfirmationSheet>
  );
}
