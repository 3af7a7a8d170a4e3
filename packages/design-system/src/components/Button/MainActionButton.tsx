import { memo } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { Icon } from '../Icon/Icon';
import { type IconName, IconSize } from '../Icon/types';
import { Text } from '../Text/Text';
import { TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

/** Matches a space, or a script that is written without spaces. */
const MAY_WRAP = /[\s\u3000-\uffff]/;

export type MainActionButtonProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  iconName: IconName;
  label: string;
  /** Highlights the most important button of the row. */
  isPrimary?: boolean;
  twClassName?: string;
};

/** One of a row of main actions, such as "Send": an icon above its label. */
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
          'min-h-15 flex-1 items-center justify-center gap-1 rounded-xl bg-muted py-2',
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
        twClassName="self-stretch text-center"
        // Up to four buttons share the width. A single long word is scaled down, since a second line would hold only
        // its last letters.
        numberOfLines={MAY_WRAP.test(label) ? 2 : 1}
        maxFontSizeMultiplier={1.2}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
      >
        {label}
      </Text>
    </Touchable>
  );
});
