/*
 * Lays out a label group and a value group in one row, pushed to opposite edges. Both groups and
 * their texts may shrink, so a long label or value gives way instead of pushing the other out.
 * When the text is enlarged the row may wrap, and the value group then gets an automatic left
 * margin that keeps it at the end even on a line of its own.
 */
import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useIsTextEnlarged } from '../../useTextScale';
import { TextOrChildren } from '../Box/TextOrChildren';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

/** `Summary` is for details to read before signing, `Input` is denser, for a list of small details. */
export const KeyValueRowVariant = { Summary: 'summary', Input: 'input' } as const;
/**
 * Has the same name as the constant above, so one import gives both the values and the type
 * 'summary' | 'input'.
 */
export type KeyValueRowVariant = (typeof KeyValueRowVariant)[keyof typeof KeyValueRowVariant];

export type KeyValueRowProps = ViewProps & {
  variant?: KeyValueRowVariant;
  keyLabel: ReactNode;
  /**
   * Spread over the variant's defaults, except that its style is added after flexShrink: 1 instead
   * of replacing it, so a caller's style does not stop the text from shrinking by accident.
   */
  keyTextProps?: Partial<TextProps>;
  keyEndAccessory?: ReactNode;
  value: ReactNode;
  valueTextProps?: Partial<TextProps>;
  valueStartAccessory?: ReactNode;
  valueEndAccessory?: ReactNode;
  /**
   * Handed to tw after the row's own classes. The style prop comes later still in the style array,
   * so it wins where both set the same property.
   */
  twClassName?: string;
};

/** A label at the start and its value at the end. Long values wrap, since they must be readable in full. */
export function KeyValueRow({
  variant = KeyValueRowVariant.Summary,
  keyLabel,
  keyTextProps,
  keyEndAccessory,
  value,
  valueTextProps,
  valueStartAccessory,
  valueEndAccessory,
  twClassName,
  style,
  ...props
}: KeyValueRowProps) {
  const tw = useTailwind();
  // Side by side, enlarged words would break between letters or overlap.
  const isEnlarged = useIsTextEnlarged();
  const isSummary = variant === KeyValueRowVariant.Summary;
  // Label and value share this variant so that their sizes match; keyTextProps or valueTextProps
  // can still change one side alone.
  const textVariant = isSummary ? TextVariant.BodyMd : TextVariant.BodySm;
  return (
    <View
      {...props}
      style={[
        tw(
          'flex-row items-center justify-between',
          isEnlarged ? 'flex-wrap gap-x-4' : 'gap-4',
          isSummary ? 'min-h-12 py-1' : 'min-h-8',
          twClassName,
        ),
        style,
      ]}
    >
      <View style={tw('flex-row items-center gap-1.5 shrink')}>
        <TextOrChildren
          textProps={{
            variant: textVariant,
            color: TextColor.TextAlternative,
            ...keyTextProps,
            style: [{ flexShrink: 1 }, keyTextProps?.style],
          }}
        >
          {keyLabel}
        </TextOrChildren>
        {keyEndAccessory}
      </View>
      <View style={tw('flex-row items-center justify-end gap-2 shrink', isEnlarged && 'ml-auto')}>
        {valueStartAccessory}
        <TextOrChildren
          textProps={{
            variant: textVariant,
            fontWeight: FontWeight.Medium,
            ...valueTextProps,
            style: [{ flexShrink: 1, textAlign: 'right' }, valueTextProps?.style],
          }}
        >
          {value}
        </TextOrChildren>
        {valueEndAccessory}
      </View>
    </View>
  );
}
