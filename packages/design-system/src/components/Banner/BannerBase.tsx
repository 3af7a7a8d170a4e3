import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useControlWords } from '../../controlWords';
import { FontWeight } from '../../fonts/fontFace';
import { Box } from '../Box/Box';
import { TextOrChildren } from '../Box/TextOrChildren';
import { BoxAlignItems, BoxBackgroundColor, BoxFlexDirection, type BoxProps } from '../Box/types';
import { Button } from '../Button/Button';
import { ButtonIcon, ButtonIconSize } from '../Button/ButtonIcon';
import { type ButtonProps, ButtonSize, ButtonVariant } from '../Button/types';
import { type TextProps, TextVariant } from '../Text/types';

export const BannerBaseActionButtonLayout = { Below: 'below', End: 'end' } as const;
export type BannerBaseActionButtonLayout =
  (typeof BannerBaseActionButtonLayout)[keyof typeof BannerBaseActionButtonLayout];

export type BannerBaseProps = BoxProps & {
  title?: ReactNode;
  titleProps?: Partial<TextProps>;
  description?: ReactNode;
  descriptionProps?: Partial<TextProps>;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  actionButtonLabel?: string;
  actionButtonOnPress?: () => void;
  actionButtonProps?: Partial<ButtonProps>;
  actionButtonLayout?: BannerBaseActionButtonLayout;
  onClose?: () => void;
};

/** A notice with an accessory, a title, a description and one action. */
export function BannerBase({
  title,
  titleProps,
  description,
  descriptionProps,
  startAccessory,
  endAccessory,
  actionButtonLabel,
  actionButtonOnPress,
  actionButtonProps,
  actionButtonLayout = BannerBaseActionButtonLayout.Below,
  onClose,
  children,
  twClassName = '',
  ...props
}: BannerBaseProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const isBelow = actionButtonLayout === BannerBaseActionButtonLayout.Below;
  const action =
    actionButtonLabel && actionButtonOnPress ? (
      <Button
        variant={ButtonVariant.Secondary}
        size={ButtonSize.Sm}
        onPress={actionButtonOnPress}
        twClassName={isBelow ? 'mt-2 bg-default' : 'bg-default'}
        {...actionButtonProps}
      >
        {actionButtonLabel}
      </Button>
    ) : null;

  return (
    <Box
      flexDirection={BoxFlexDirection.Row}
      alignItems={BoxAlignItems.Start}
      backgroundColor={BoxBackgroundColor.BackgroundSection}
      gap={3}
      {...props}
      twClassName={`rounded-xl px-4 py-3.5 ${twClassName}`}
    >
      {startAccessory}
      <Box style={tw('flex-1 self-center')}>
        <TextOrChildren textProps={{ variant: TextVariant.BodySm, fontWeight: FontWeight.Bold, ...titleProps }}>
          {title}
        </TextOrChildren>
        <TextOrChildren textProps={{ variant: TextVariant.BodySm, ...descriptionProps }}>{description}</TextOrChildren>
        {children}
        {isBelow ? action : null}
      </Box>
      {isBelow || !action ? null : <View style={tw('self-center')}>{action}</View>}
      {endAccessory}
      {onClose ? (
        <ButtonIcon
          iconName="Close"
          size={ButtonIconSize.Sm}
          iconProps={{ size: 'md' }}
          onPress={onClose}
          accessibilityLabel={words.close}
        />
      ) : null}
    </Box>
  );
}
