import { Button, Text, type TextProps, Touchable, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { useMoxelInterface } from '../MoxelInterfaceProvider';

type Action = { name?: string; type?: 'button' | 'submit'; form?: string; disabled?: boolean; loading?: boolean };

export type MoxelUIButtonProps = Action & {
  textColor?: TextProps['color'];
  textVariant?: TextProps['variant'];
  textFontWeight?: TextProps['fontWeight'];
  children?: ReactNode;
};

/** A small button within the content. The footer has the large buttons. */
export function MoxelUIButton({
  disabled,
  loading,
  textColor,
  textVariant,
  textFontWeight,
  children,
  ...action
}: MoxelUIButtonProps) {
  const tw = useTailwind();
  const { press } = useMoxelInterface();
  return (
    <Touchable
      isDisabled={disabled || loading}
      aria-busy={loading || undefined}
      onPress={() => void press(action)}
      style={tw('min-h-11 flex-row items-center gap-2 self-start rounded-lg')}
      pressedStyle={{ opacity: 0.6 }}
    >
      <Text color={textColor} variant={textVariant} fontWeight={textFontWeight}>
        {children}
      </Text>
      {loading ? <ActivityIndicator /> : null}
    </Touchable>
  );
}

export type MoxelUIFooterButtonProps = Action & {
  onCancel?: () => void;
  /** True when the press goes to the Moxel; otherwise the wallet closes the screen. */
  isMoxelAction?: boolean;
  variant?: 'primary' | 'secondary';
  /** The variant that the Moxel chose: "destructive" is shown as a warning. */
  moxelVariant?: string;
  testID?: string;
  children?: ReactNode;
};

export function MoxelUIFooterButton({
  onCancel,
  isMoxelAction = false,
  variant,
  moxelVariant,
  disabled,
  loading,
  testID,
  children,
  ...action
}: MoxelUIFooterButtonProps) {
  const { press } = useMoxelInterface();
  return (
    <Button
      size="lg"
      isFullWidth
      variant={variant}
      isDanger={moxelVariant === 'destructive'}
      isDisabled={disabled}
      isLoading={loading}
      onPress={() => (isMoxelAction ? void press(action) : onCancel?.())}
      testID={testID}
    >
      {children}
    </Button>
  );
}

/** The buttons below the content, side by side. */
export function MoxelUIFooter({ children }: { children?: ReactNode }) {
  const tw = useTailwind();
  const buttons = [children].flat();
  return (
    <View style={tw('flex-row gap-3 px-4 pt-4')}>
      {buttons.map((button, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the children have no other identity than their order
        <View key={index} style={tw('flex-1')}>
          {button}
        </View>
      ))}
    </View>
  );
}
