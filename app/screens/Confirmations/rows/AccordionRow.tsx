/*
 * Draws a header that opens and closes the content below it. The row keeps the open state itself,
 * so a parent can only choose how it starts.
 */
import { Icon, IconColor, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

export type AccordionRowProps = { header: string; children: ReactNode; startsOpen?: boolean; testID?: string };

/**
 * Closed children are unmounted rather than hidden, so they lose their local state.
 */
export function AccordionRow({ header, children, startsOpen = false, testID }: AccordionRowProps) {
  const tw = useTailwind();
  // Read on the first render only; a later change of startsOpen has no effect.
  const [isOpen, setIsOpen] = useState(startsOpen);
  return (
    <View testID={testID}>
      <Touchable
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={tw('min-h-12 flex-row items-center justify-between gap-4')}
      >
        <Text color={TextColor.TextAlternative}>{header}</Text>
        <Icon name={isOpen ? 'ArrowUp' : 'ArrowDown'} color={IconColor.IconAlternative} />
      </Touchable>
      {isOpen ? children : null}
    </View>
  );
}
