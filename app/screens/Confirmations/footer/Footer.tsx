import { Button, ButtonRow, Spinner, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type ComponentType, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { strings, type TextKey } from '~/locales/i18n';
import { BlockingAlertMessage } from '../alerts/AlertMessage';
import { type AlertsValue, useAlerts } from '../alerts/AlertsContext';
import { MultipleAlertModal } from '../alerts/MultipleAlertModal';
import { ConfirmAlertModal } from '../alerts/security/ConfirmAlertModal';
import { ScamQuestionnaire } from '../alerts/security/ScamQuestionnaire';
import { useIsBeingScreened, useIsKnownTheft } from '../alerts/security/useSecurityAlertResponse';
import { AlertKeys } from '../alerts/types';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useConfirmationContext } from '../ConfirmationContext';
import { useIsInternalConfirmation } from '../request/useConfirmationRequest';
import type { ConfirmationFooterProps } from '../tables';
import { ConfirmationSelectorsIDs } from '../testIds';
import { useCanConfirm } from './useCanConfirm';

export function Footer() {
  const tw = useTailwind();
  const { view, confirm, reject, readOn, showSheet, isAnswering } = useConfirmationContext();
  const alerts = useAlerts();
  const transfer = useTokenAmount();
  const isInternal = useIsInternalConfirmation();
  const isKnownTheft = useIsKnownTheft();
  const isDisabled = !useCanConfirm();
  const ViewFooter = view?.Footer;

  const press = () => {
    if (isDisabled) return;
    const unread = alerts.alerts.find((alert) => alert.isBlocking) ?? alerts.unconfirmedDangerAlerts[0];
    if (unread) showSheet(<MultipleAlertModal alertKey={unread.key} />);
    else if (isKnownTheft) showSheet(<ScamQuestionnaire onPass={() => showSheet(<ConfirmAlertModal />)} />);
    else void confirm();
  };
  const confirmProps = { onPress: press, isLoading: isAnswering, testID: ConfirmationSelectorsIDs.CONFIRM_BUTTON };
  const rejectProps = { onPress: reject, isDisabled: isAnswering, testID: ConfirmationSelectorsIDs.CANCEL_BUTTON };

  if (isKnownTheft) {
    const isAccepted = alerts.isAlertConfirmed(AlertKeys.Blockaid);
    return (
      <>
        <BlockingAlertMessage />
        <View style={tw('flex-row flex-wrap items-center justify-between gap-x-4')}>
          <Checkbox
            style={tw('shrink')}
            label={strings('confirm.theft.accept_loss')}
            isChecked={isAccepted}
            onPress={() => alerts.setAlertConfirmed(AlertKeys.Blockaid, !isAccepted)}
            testID={ConfirmationSelectorsIDs.ACCEPT_LOSS_CHECKBOX}
          />
          <Button
            {...confirmProps}
            variant="tertiary"
            size="md"
            isDisabled={isDisabled || !isAccepted}
            // Aligns the button's text, not its transparent edge, with the side margin, also when it wraps to its own
            // line.
            twClassName="-mx-4"
          >
            {strings(transfer ? 'confirm.theft.send_anyway' : 'confirm.theft.confirm_anyway')}
          </Button>
        </View>
        <Button {...rejectProps} size="lg" isFullWidth>
          {strings(transfer ? 'confirm.theft.do_not_send' : 'confirm.reject')}
        </Button>
      </>
    );
  }
  return (
    <>
      {view?.tellsWhatBlocks ? null : <BlockingAlertMessage />}
      <SecurityCheckLine />
      {ViewFooter ? (
        <FooterOfView
          Content={ViewFooter}
          onConfirm={press}
          onReject={reject}
          isDisabled={isDisabled}
          isAnswering={isAnswering}
        />
      ) : (
        <ButtonRow>
          <Button {...rejectProps} variant="secondary" size="lg" isFullWidth>
            {strings(isInternal ? 'confirm.cancel' : 'confirm.reject')}
          </Button>
          {readOn ? (
            <Button size="lg" isFullWidth onPress={readOn} testID={ConfirmationSelectorsIDs.READ_ON_BUTTON}>
              {strings('confirm.read_on')}
            </Button>
          ) : (
            <Button {...confirmProps} size="lg" isFullWidth isDanger={alerts.hasDangerAlerts} isDisabled={isDisabled}>
              {strings(getConfirmLabel(alerts))}
            </Button>
          )}
        </ButtonRow>
      )}
    </>
  );
}

/** A feature's footer may confirm after a delay. The ref makes it call the latest `onConfirm`, not an outdated one. */
function FooterOfView({
  Content,
  onConfirm,
  ...props
}: ConfirmationFooterProps & { Content: ComponentType<ConfirmationFooterProps> }) {
  const latest = useRef<() => void>(undefined);
  useLayoutEffect(() => {
    latest.current = onConfirm;
    return () => {
      latest.current = undefined;
    };
  });
  return <Content {...props} onConfirm={() => latest.current?.()} />;
}

function getConfirmLabel({ unconfirmedDangerAlerts, fieldAlerts, hasBlockingAlerts }: AlertsValue): TextKey {
  if (unconfirmedDangerAlerts.length > 0) {
    return fieldAlerts.length > 1 ? 'alert_system.review_alerts' : 'alert_system.review_alert';
  }
  return hasBlockingAlerts ? 'alert_system.review_alerts' : 'confirm.confirm';
}

/** Shown here and not in a banner, so that nothing moves when the check ends without a finding. */
function SecurityCheckLine() {
  const tw = useTailwind();
  if (!useIsBeingScreened()) return null;
  return (
    <View
      role="status"
      style={tw('flex-row items-center justify-center gap-2')}
      testID={ConfirmationSelectorsIDs.SECURITY_CHECK}
    >
      <Spinner spinnerIconProps={{ size: 'sm' }} />
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('blockaid_banner.title.in_progress')}
      </Text>
    </View>
  );
}
