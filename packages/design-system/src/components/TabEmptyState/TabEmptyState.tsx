/*
 * Stacks an optional icon, a sentence, a button and any children in a centred column. The caller's
 * box props come after the defaults and so replace them, whereas its classes are merged with the
 * column's own.
 */
import type { ReactNode } from 'react';
import { mergeTwClassName } from '../../classes/mergeTwClassName';
import { Box } from '../Box/Box';
import { BoxAlignItems, BoxBackgroundColor, BoxFlexDirection, BoxJustifyContent, type BoxProps } from '../Box/types';
import { Button } from '../Button/Button';
import { type ButtonProps, ButtonSize, ButtonVariant } from '../Button/types';
import { Text } from '../Text/Text';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

export type TabEmptyStateProps = BoxProps & {
  icon?: ReactNode;
  description?: ReactNode;
  /**
   * Spread after the defaults, so a `twClassName` given here replaces the centring of the text.
   */
  descriptionProps?: Partial<TextProps>;
  actionButtonText?: string;
  /**
   * An `onPress` in here replaces `onAction` as the handler, but the button is still drawn only
   * when `onAction` is given.
   */
  actionButtonProps?: Partial<ButtonProps>;
  /**
   * The button needs both this and `actionButtonText`; with one of them alone there is no button.
   */
  onAction?: () => void;
};

/** Shown in a tab without items: one sentence and the next step. */
export function TabEmptyState({
  icon,
  description,
  descriptionProps,
  actionButtonText,
  actionButtonProps,
  onAction,
  children,
  twClassName,
  ...props
}: TabEmptyStateProps) {
  // An empty `description` is left out together with its `Text`, so it does not add a gap to the
  // column.
  return (
    <Box
      flexDirection={BoxFlexDirection.Column}
      alignItems={BoxAlignItems.Center}
      justifyContent={BoxJustifyContent.Center}
      backgroundColor={BoxBackgroundColor.BackgroundDefault}
      gap={3}
      {...props}
      twClassName={mergeTwClassName('max-w-64 self-center', twClassName)}
    >
      {icon}
      {description ? (
        <Text
          variant={TextVariant.BodyMd}
          color={TextColor.TextAlternative}
          twClassName="text-center"
          {...descriptionProps}
        >
          {description}
        </Text>
      ) : null}
      {actionButtonText && onAction ? (
        <Button
          variant={ButtonVariant.Secondary}
          size={ButtonSize.Md}
          twClassName="self-center"
          onPress={onAction}
          {...actionButtonProps}
        >
          {actionButtonText}
        </Button>
      ) : null}
      {children}
    </Box>
  );
}
