import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export type SelectableRowProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  /** Marks the chosen row of a list; give it to all rows of such a list, chosen or not. */
  isSelected?: boolean;
  /** Off for a row that only shows something. */
  isInteractive?: boolean;
  children: ReactNode;
};

/** The ground of a row of a list. Its pressed and chosen looks reach beyond its text, which stays on the gutter. */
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
