import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { Content, type ContentProps, ContentVariant } from '../Content/Content';
import { Touchable } from '../Touchable/Touchable';

export const ListItemVariant = ContentVariant;
export type ListItemVariant = ContentVariant;

export type ListItemProps = ContentProps & {
  isInteractive?: boolean;
  isDisabled?: boolean;
  /** Marks the chosen row of a list; give it to all rows of such a list, chosen or not. */
  isSelected?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
};

/** A row of a list. Its pressed and chosen looks reach beyond its text, which stays on the gutter. */
export const ListItem = memo(function ListItem({
  isInteractive,
  isDisabled,
  isSelected,
  onPress,
  onLongPress,
  accessibilityLabel,
  accessibilityHint,
  testID,
  ...props
}: ListItemProps) {
  const tw = useTailwind();
  const ground = isSelected ? (
    <View style={[reach, tw('rounded-xl bg-primary-muted')]}>
      <View style={tw('absolute bottom-1 left-1 top-1 w-1 rounded-full bg-primary-default')} />
    </View>
  ) : null;

  if (!(isInteractive ?? onPress !== undefined)) {
    return (
      <View testID={testID} accessible={accessibilityLabel !== undefined} accessibilityLabel={accessibilityLabel}>
        {ground}
        <Content {...props} />
      </View>
    );
  }
  return (
    <Touchable
      testID={testID}
      accessibilityRole={isSelected === undefined ? 'button' : 'radio'}
      aria-checked={isSelected}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      isDisabled={isDisabled}
      onPress={onPress}
      onLongPress={onLongPress}
      style={tw('rounded-lg', isDisabled && 'opacity-50')}
    >
      {(isPressed) => (
        <>
          {ground ?? (isPressed ? <View style={[reach, tw('rounded-xl bg-muted')]} /> : null)}
          <Content {...props} />
        </>
      )}
    </Touchable>
  );
});

const reach = { ...StyleSheet.absoluteFill, left: -16, right: -16 };
