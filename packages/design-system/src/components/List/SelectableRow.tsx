import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export type SelectableRowProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  /** Marks the selected row. Pass it to every row of such a list, selected or not. */
  isSelected?: boolean;
  /** False for a row that cannot be pressed. */
  isInteractive?: boolean;
  children: ReactNode;
};

/**
 * The background of a list row. When it is pressed or selected, the background extends beyond the text, which stays
 * aligned with the rest of the screen.
 */
export function SelectableRow({
  isSelected,
  isInteractive = true,
  isDisabled,
  style,
  children,
  ...props
}: SelectableRowProps) {
  const tw = useTailwind();
  const ground = isSelected ? (
    <View style={[reach, tw('rounded-xl bg-primary-muted')]}>
      <View style={tw('absolute bottom-1 left-1 top-1 w-1 rounded-full bg-primary-default')} />
    </View>
  ) : null;

  if (!isInteractive) {
    const { testID, accessibilityLabel } = props;
    return (
      <View
        testID={testID}
        accessible={accessibilityLabel !== undefined}
        accessibilityLabel={accessibilityLabel}
        style={style}
      >
        {ground}
        {children}
      </View>
    );
  }
  return (
    <Touchable
      accessibilityRole={isSelected === undefined ? 'button' : 'radio'}
      aria-checked={isSelected}
      {...props}
      isDisabled={isDisabled}
      style={[tw('rounded-lg', isDisabled && 'opacity-50'), style]}
    >
      {(isPressed) => (
        <>
          {ground ?? (isPressed ? <View style={[reach, tw('rounded-xl bg-muted')]} /> : null)}
          {children}
        </>
      )}
    </Touchable>
  );
}

const reach = { ...StyleSheet.absoluteFill, left: -16, right: -16 };
