import type { ActivityItem } from '@nembra/activity-formatting';
import { Button, ButtonRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CancelSpeedupSelectorsIDs } from '../testIds';
import { usePendingActions } from './usePendingActions';

/** The buttons of a pending item: small ones below its row, large ones at the bottom of its details. */
export function PendingActions({ item, place }: { item: ActivityItem; place: 'row' | 'details' }) {
  const tw = useTailwind();
  const { speedUp, cancel, sign, closeGap, isQueued } = usePendingActions(item);
  if (!speedUp && !cancel && !sign && !closeGap) return null;
  const isRow = place === 'row';
  const common = {
    isFullWidth: true,
    size: isRow ? 'md' : 'lg',
    twClassName: isRow ? 'grow px-3' : undefined,
  } as const;

  const speedUpButton = speedUp && (
    <Button
      {...common}
      variant={isRow ? 'secondary' : 'primary'}
      startIconName="Flash"
      testID={CancelSpeedupSelectorsIDs.SPEED_UP_BUTTON}
      onPress={speedUp}
    >
      {strings('transaction.speed_up')}
    </Button>
  );
  const signButton = sign && (
    <Button
      {...common}
      variant={isRow ? 'secondary' : 'primary'}
      testID={CancelSpeedupSelectorsIDs.SIGN_BUTTON}
      onPress={sign}
    >
      {strings('transaction.sign')}
    </Button>
  );
  const gapButton = closeGap && (
    <Button
      {...common}
      variant={isRow ? 'secondary' : 'primary'}
      testID={CancelSpeedupSelectorsIDs.CLOSE_GAP_BUTTON}
      onPress={closeGap}
    >
      {strings('transaction.unblock')}
    </Button>
  );
  const cancelButton = cancel && (
    <Button
      {...common}
      variant="secondary"
      startIconName={isRow ? 'Close' : undefined}
      testID={CancelSpeedupSelectorsIDs.CANCEL_BUTTON}
      onPress={cancel}
    >
      {strings(!isRow && item.type === 'send' ? 'transaction.cancel_payment' : 'transaction.cancel')}
    </Button>
  );
  const queuedNote = isQueued && (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      style={[tw('flex-1'), { marginVertical: 'auto' }]}
    >
      {strings('activity.queued')}
    </Text>
  );
  // At half of the row's width, a long word would break in two.
  if (isRow) {
    return (
      <View style={tw('flex-row flex-wrap gap-2')}>
        {signButton ?? gapButton ?? speedUpButton ?? queuedNote}
        {cancelButton}
      </View>
    );
  }
  return (
    <ButtonRow>
      {cancelButton}
      {signButton ?? gapButton ?? speedUpButton}
    </ButtonRow>
  );
}
