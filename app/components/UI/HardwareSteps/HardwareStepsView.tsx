import {
  type HardwareWalletsSwapsStep,
  HardwareWalletsSwapsStepKind,
  HardwareWalletsSwapsStepStatus,
  isOpenStep,
} from '@nembra/bridge-controller';
import { Button, Icon, Screen, Spinner, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import { useHold } from '~/screens/Confirmations';
import { selectHardwareWalletsSwaps } from '~/selectors/bridge';
import { cancelHardwareSteps, closeHardwareSteps, retryHardwareSteps } from './submitOnDevice';
import { HardwareStepsSelectorsIDs as IDs } from './testIds';

const { Approval, FeeTransfer } = HardwareWalletsSwapsStepKind;
const { Rejected, Signed } = HardwareWalletsSwapsStepStatus;

/**
 * The steps of a trade that a device must sign, with their progress. The device's own sheet opens above this screen.
 */
export function HardwareStepsView() {
  const progress = useSelector(selectHardwareWalletsSwaps);
  const isEmpty = progress.steps.length === 0;
  // Keeps the last steps visible while the screen closes.
  const [last, setLast] = useState(progress);
  if (!isEmpty && last !== progress) setLast(progress);
  const { steps, hasFailed } = isEmpty ? last : progress;
  const [isCancelling, setIsCancelling] = useState(false);
  // The buttons replace each other, so briefly ignore presses: a double tap could hit the new one.
  const isHeld = useHold(0, String(hasFailed));
  const isFocused = useIsFocused();
  // The trade ended while another screen was open above the steps.
  useEffect(() => {
    if (isEmpty && isFocused) closeHardwareSteps();
  }, [isEmpty, isFocused]);
  // After the user leaves, the next signature request must not appear on another screen.
  useEffect(() => cancelHardwareSteps, []);

  const signedCount = steps.filter(({ status }) => status === Signed).length;
  // A payment and its fee are sent together or not at all.
  const isSend = steps.some(({ kind }) => kind === FeeTransfer);
  const tradeEnding = signedCount > 0 ? 'stopped_later' : 'stopped_at_first';
  const ending = isSend ? 'send_stopped' : tradeEnding;
  const isSigned = signedCount === steps.length;
  const beginning = isSend ? 'send_description' : 'description';
  const description = isSigned ? 'signed_description' : beginning;
  const title = isSigned ? 'all_signed' : 'title';
  const tryAgain = () => {
    setIsCancelling(false);
    retryHardwareSteps();
  };
  const cancel = () => {
    setIsCancelling(true);
    cancelHardwareSteps();
  };
  return (
    <Screen
      onBack={closeHardwareSteps}
      testID={IDs.CONTAINER}
      footer={
        hasFailed ? (
          <Button size="lg" isFullWidth isDisabled={isHeld} onPress={tryAgain} testID={IDs.RETRY_BUTTON}>
            {strings('bridge.hardware_wallet_progress.try_again')}
          </Button>
        ) : (
          <Button
            variant="secondary"
            size="lg"
            isFullWidth
            isLoading={isCancelling}
            isDisabled={isHeld || isSigned}
            onPress={cancel}
            testID={IDs.CANCEL_BUTTON}
          >
            {strings('bridge.hardware_wallet_progress.cancel')}
          </Button>
        )
      }
    >
      <PageTitle
        title={strings(`bridge.hardware_wallet_progress.${hasFailed ? 'stopped' : title}`)}
        description={strings(`bridge.hardware_wallet_progress.${hasFailed ? ending : description}`)}
      />
      {steps.map((step, index) => (
        <Step
          // biome-ignore lint/suspicious/noArrayIndexKey: the steps have a fixed order.
          key={index}
          index={index}
          status={step.status}
          isCurrent={!hasFailed && index === steps.findIndex(isOpenStep)}
          text={describeStep(steps, index)}
        />
      ))}
    </Screen>
  );
}

type StepProps = { index: number; status: HardwareWalletsSwapsStepStatus; isCurrent: boolean; text: string };

function Step({ index, status, isCurrent, text }: StepProps) {
  const tw = useTailwind();
  const isPending = status !== Signed && status !== Rejected;
  // The network may still be processing the previous step.
  const state = strings(`bridge.hardware_wallet_progress.${isPending && !isCurrent ? 'waiting' : status}`);
  return (
    <View
      accessible
      accessibilityLabel={`${text}, ${state}`}
      style={tw('mb-5 flex-row items-center gap-4')}
      testID={IDs.step(index)}
    >
      <View style={tw('w-6 items-center')}>
        {status === Signed ? <Icon name="Check" color="success-default" /> : null}
        {status === Rejected ? <Icon name="Close" color="error-default" /> : null}
        {isPending && isCurrent ? <Spinner color="primary-default" /> : null}
        {isPending && !isCurrent ? <Text color={TextColor.TextAlternative}>{index + 1}</Text> : null}
      </View>
      <Text color={isPending && !isCurrent ? TextColor.TextAlternative : TextColor.TextDefault} style={tw('flex-1')}>
        {text}
      </Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {state}
      </Text>
    </View>
  );
}

function describeStep(steps: readonly HardwareWalletsSwapsStep[], index: number): string {
  const { kind, symbol = '' } = steps[index] as HardwareWalletsSwapsStep;
  if (kind === FeeTransfer) return strings('bridge.hardware_wallet_progress.fee', { symbol });
  if (steps.some((step) => step.kind === FeeTransfer)) return strings('bridge.hardware_wallet_progress.payment');
  if (kind !== Approval) return strings('bridge.hardware_wallet_progress.trade', { symbol });
  // Some tokens require the old allowance to be reset before a new one.
  const isReset = steps[index + 1]?.kind === Approval;
  return strings(`bridge.hardware_wallet_progress.${isReset ? 'reset' : 'approval'}`, { symbol });
}
