import { Icon, IconColor, IconSize, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { homepageSectionTitleTestId } from '../testIds';

type HomepageSectionTitleProps = { name: string; title: string; onPress: () => void };

/** Title of a section. A press opens the full list. */
export function HomepageSectionTitle({ name, title, onPress }: HomepageSectionTitleProps) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      testID={homepageSectionTitleTestId(name)}
      style={tw('min-h-11 flex-row items-center gap-1 self-start rounded-lg')}
      pressedStyle={tw('opacity-50')}
    >
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {title}
      </Text>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
