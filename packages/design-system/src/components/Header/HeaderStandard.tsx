import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useControlWords } from '../../controlWords';
import { useOneLine } from '../../useTextScale';
import { BoxAlignItems } from '../Box/types';
import { ButtonIcon, type ButtonIconProps } from '../Button/ButtonIcon';
import { useInsets } from '../useInsets';
import { HeaderStandardCenterColumn, type HeaderStandardCenterColumnProps } from './HeaderStandardCenterColumn';
import { BAR_HEIGHT, barTop } from './topBar';

export type HeaderStandardProps = ViewProps &
  Pick<HeaderStandardCenterColumnProps, 'title' | 'titleProps' | 'subtitle' | 'subtitleProps'> & {
    /** Adds the height of the phone's status bar. */
    includesTopInset?: boolean;
    onBack?: () => void;
    backButtonProps?: Partial<ButtonIconProps>;
    onClose?: () => void;
    closeButtonProps?: Partial<ButtonIconProps>;
    /** Shown before the title, after the back button. */
    startAccessory?: ReactNode;
    endAccessory?: ReactNode;
    twClassName?: string;
  };

/** The largest scale of a bar's title beside an action, and of the action's own text. Larger texts would overlap. */
export const LARGEST_SCALE_IN_BAR = 1.4;

/** The bar of a screen: the back button, the title and its actions. */
export function HeaderStandard({
  title,
  titleProps,
  subtitle,
  subtitleProps,
  includesTopInset = false,
  onBack,
  backButtonProps,
  onClose,
  closeButtonProps,
  startAccessory,
  endAccessory,
  children,
  twClassName,
  style,
  ...props
}: HeaderStandardProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const { top } = useInsets();
  const numberOfLines = useOneLine();
  const maxFontSizeMultiplier = endAccessory ? LARGEST_SCALE_IN_BAR : undefined;
  return (
    <View
      {...props}
      style={[
        tw('flex-row items-center gap-3 px-6', twClassName),
        { minHeight: BAR_HEIGHT },
        includesTopInset && { marginTop: barTop(top) },
        style,
      ]}
    >
      {onBack ? (
        <ButtonIcon
          iconName="Arrow2Left"
          accessibilityLabel={words.back}
          onPress={onBack}
          // Aligns the arrow, instead of the button's empty edge, with the content below.
          twClassName="-ml-2"
          {...backButtonProps}
        />
      ) : null}
      {startAccessory}
      {children ?? (
        <HeaderStandardCenterColumn
          title={title}
          // The bar has space for two lines, which the longer words of other languages need.
          titleProps={{
            numberOfLines: subtitle ? numberOfLines : numberOfLines && 2,
            accessibilityRole: 'header',
            maxFontSizeMultiplier,
            ...titleProps,
          }}
          subtitle={subtitle}
          subtitleProps={{ numberOfLines, maxFontSizeMultiplier, ...subtitleProps }}
          alignItems={BoxAlignItems.Start}
          twClassName="flex-1"
        />
      )}
      {endAccessory}
      {onClose ? (
        <ButtonIcon
          iconName="Close"
          accessibilityLabel={words.close}
          onPress={onClose}
          twClassName="-mr-2"
          {...closeButtonProps}
        />
      ) : null}
    </View>
  );
}
