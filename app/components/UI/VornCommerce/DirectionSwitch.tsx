/*
 * Draws a divider line with a button that asks the caller to reverse the swap. It holds no state:
 * the caller passes the direction that is not active, and a press hands that same value back
 * through `onSwitchDirection`.
 */
import { Icon, IconColor, IconName, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export type SwapDirection = 'exchange' | 'redemption';

/**
 * While an exchange is shown, `direction` has to be `redemption`; with the current one, a press
 * would ask for no change.
 */
type DirectionSwitchProps = {
  /** The direction that the button switches to. */
  direction: SwapDirection;
  /**
   * Without this callback the button is disabled.
   */
  onSwitchDirection?: (direction: SwapDirection) => void;
  isDisabled?: boolean;
  testID: string;
};

/** Reverses a swap. Shown between the paid and the received token. */
export function DirectionSwitch({ direction, onSwitchDirection, isDisabled = false, testID }: DirectionSwitchProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-4')}>
      <View style={tw('h-px flex-1 bg-border-muted')} />
      <Touchable
        accessibilityRole="button"
        accessibilityLabel={strings('ecosystem.commerce.swap_switch_direction')}
        isDisabled={isDisabled || !onSwitchDirection}
        onPress={() => onSwitchDirection?.(direction)}
        testID={testID}
        style={tw('h-12 w-12 items-center justify-center rounded-xl bg-section')}
        pressedStyle={tw('opacity-50')}
      >
        <Icon name={IconName.SwapVertical} color={IconColor.IconDefault} />
      </Touchable>
    </View>
  );
}
