import {
  Icon,
  IconColor,
  type IconName,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type ManageCardListItemProps = {
  icon: IconName;
  title: string;
  /** Shown below the title, or at the end of its row. */
  description?: string;
  descriptionDirection?: 'row' | 'column';
  /** Replaces the chevron, for example with a switch. */
  rightAccessory?: ReactNode;
  onPress?: () => void;
  testID?: string;
};

/** One of the card's settings. */
export function ManageCardListItem({
  icon,
  title,
  description,
  descriptionDirection = 'column',
  rightAccessory,
  onPress,
  testID,
}: ManageCardListItemProps) {
  const tw = useTailwind();
  // Enlarged words need the space around the icon, or they would break between letters.
  const isEnlarged = useIsTextEnlarged();
  const isRow = descriptionDirection === 'row';
  const content = (
    <>
      <View style={tw('items-center', isEnlarged ? 'w-6' : 'w-10')}>
        <Icon name={icon} size={IconSize.Lg} color={IconColor.IconAlternative} />
      </View>
      <View style={tw('flex-1 gap-x-4', isRow && 'flex-row flex-wrap items-center justify-between')}>
        <Text>{title}</Text>
        {description ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {description}
          </Text>
        ) : null}
      </View>
      {rightAccessory ?? (onPress ? <Icon name="ArrowRight" color={IconColor.IconAlternative} /> : null)}
    </>
  );
  const style = tw('min-h-14 flex-row items-center py-2', isEnlarged ? 'gap-3' : 'gap-4');
  return onPress ? (
    <Touchable onPress={onPress} style={style} testID={testID}>
      {content}
    </Touchable>
  ) : (
    <View style={style} testID={testID}>
      {content}
    </View>
  );
}
