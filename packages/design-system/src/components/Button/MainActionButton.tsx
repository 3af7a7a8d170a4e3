import { memo } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { Icon } from '../Icon/Icon';
import { type IconName, IconSize } from '../Icon/types';
import { Text } from '../Text/Text';
import { TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export type MainActionButtonProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  iconName: IconName;
  label: string;
  /** The one of its row that is meant first. */
  isPrimary?: boolean;
  twClassName?: string;
};

/** One of the few things to do with money, in a row of them: an icon above its word. */
export const MainActionButton = memo(function MainActionButton({
  iconName,
  label,
  isPrimary,
  isDisabled,
  twClassName,
  style,
  ...props
}: MainActionButtonProps) {
  const tw = useTailwind();
  return (
    <Touchable
      {...props}
      isDisabled={isDisabled}
      style={[
        tw(
          'min-h-15 flex-1 items-center justify-center gap-1 rounded-xl bg-muted px-1 py-2',
          isPrimary && 'bg-icon-default',
          twClassName,
        ),
        isDisabled && { opacity: 0.5 },
        style,
      ]}
      pressedStyle={tw(isPrimary ? 'bg-icon-default-pressed' : 'bg-background-muted-pressed')}
    >
      <Icon name={iconName} size={IconSize.Lg} color={isPrimary ? 'primary-inverse' : undefined} />
      <Text
        variant={TextVariant.BodyXs}
        fontWeight={FontWeight.Medium}
        color={isPrimary ? 'primary-inverse' : undefined}
        twClassName="text-center"
        numberOfLines={2}
        // Four of them share the width: a word any larger would break.
        maxFontSizeMultiplier={1.5}
      >
        {label}
      </Text>
    </Touchable>
  );
});
