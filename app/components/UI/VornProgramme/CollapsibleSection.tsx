import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

export type CollapsibleSectionProps = {
  label: string;
  /** Summary that is shown while the section is closed. */
  value?: string;
  isInitiallyExpanded?: boolean;
  testID: string;
  children: ReactNode;
};

/** A section that expands below its header. While it is closed, its content is not mounted. */
export function CollapsibleSection({ isInitiallyExpanded = false, children, ...header }: CollapsibleSectionProps) {
  const tw = useTailwind();
  const [isExpanded, setIsExpanded] = useState(isInitiallyExpanded);
  return (
    <View>
      <PoolSectionHeader {...header} isExpanded={isExpanded} onPress={() => setIsExpanded(!isExpanded)} />
      {isExpanded ? <View style={tw('pb-6')}>{children}</View> : null}
    </View>
  );
}

type PoolSectionHeaderProps = Pick<CollapsibleSectionProps, 'label' | 'value' | 'testID'> & {
  isExpanded: boolean;
  onPress(): void;
};

function PoolSectionHeader({ label, value, testID, isExpanded, onPress }: PoolSectionHeaderProps) {
  const tw = useTailwind();
  return (
    <Touchable
      accessibilityRole="button"
      aria-expanded={isExpanded}
      onPress={onPress}
      testID={testID}
      style={tw('min-h-14 flex-row items-center gap-2 py-2')}
      pressedStyle={tw('opacity-50')}
    >
      <View style={tw('flex-1 flex-row flex-wrap items-center justify-between gap-x-2')}>
        <Text variant={TextVariant.SectionHeading}>{label}</Text>
        {value && !isExpanded ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {value}
          </Text>
        ) : null}
      </View>
      <Icon name={isExpanded ? 'ArrowUp' : 'ArrowDown'} size={IconSize.Md} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
