import { Icon, IconColor, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

export function AccordionRow({ header, children, testID }: { header: string; children: ReactNode; testID?: string }) {
  const tw = useTailwind();
  const [isOpen, setIsOpen] = useState(false);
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
