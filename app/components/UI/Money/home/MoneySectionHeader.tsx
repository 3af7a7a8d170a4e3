import {
  ButtonIcon,
  Icon,
  IconColor,
  IconSize,
  SectionHeader,
  Text,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { MoneySectionHeaderTestIds as ids } from '../testIds';

type MoneySectionHeaderProps = {
  title: string;
  /** Opens the full section. */
  onPress?: () => void;
  info?: { label: string; onPress: () => void; testID?: string };
  endAccessory?: ReactNode;
};

export function MoneySectionHeader({ title, onPress, info, endAccessory }: MoneySectionHeaderProps) {
  const tw = useTailwind();
  const heading = (
    <Text variant={TextVariant.SectionHeading} accessibilityRole="header" testID={ids.TITLE}>
      {title}
    </Text>
  );
  return (
    <SectionHeader
      title={
        <View style={tw('shrink flex-row items-center gap-1')}>
          {onPress ? (
            <Touchable
              onPress={onPress}
              accessibilityLabel={title}
              style={tw('min-h-11 flex-row items-center gap-1 rounded-lg')}
              pressedStyle={tw('opacity-50')}
            >
              {heading}
              <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} testID={ids.CHEVRON} />
            </Touchable>
          ) : (
            heading
          )}
          {info ? (
            <ButtonIcon
              iconName="Info"
              iconProps={{ size: IconSize.Md, color: IconColor.IconAlternative }}
              accessibilityLabel={info.label}
              onPress={info.onPress}
              testID={info.testID ?? ids.INFO_BUTTON}
            />
          ) : null}
        </View>
      }
      endAccessory={endAccessory}
    />
  );
}
