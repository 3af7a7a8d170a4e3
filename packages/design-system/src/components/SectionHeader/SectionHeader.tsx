import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useIsTextEnlarged } from '../../useTextScale';
import { TextOrChildren } from '../Box/TextOrChildren';
import { type TextProps, TextVariant } from '../Text/types';

export type SectionHeaderProps = ViewProps & {
  title: ReactNode;
  titleProps?: Partial<TextProps>;
  endAccessory?: ReactNode;
  twClassName?: string;
};

export function SectionHeader({ title, titleProps, endAccessory, twClassName, style, ...props }: SectionHeaderProps) {
  const tw = useTailwind();
  // With enlarged text, the words at the end may take a line of their own. Otherwise only the title wraps.
  const isEnlarged = useIsTextEnlarged();
  return (
    <View
      {...props}
      style={[
        tw('min-h-12 flex-row items-center justify-between gap-x-4', isEnlarged && 'flex-wrap', twClassName),
        style,
      ]}
    >
      <TextOrChildren
        textProps={{
          variant: TextVariant.SectionHeading,
          accessibilityRole: 'header',
          ...titleProps,
          style: [{ flexShrink: 1 }, titleProps?.style],
        }}
      >
        {title}
      </TextOrChildren>
      {endAccessory ? <View style={tw(isEnlarged && 'shrink')}>{endAccessory}</View> : null}
    </View>
  );
}
