/*
 * Draws a text field in a bordered row, with a border that shows focus and errors. It measures the
 * field's width so that a long placeholder can be made smaller until it fits on one line. That
 * size and its largest text scale apply only while the placeholder shows; typed text returns to
 * the variant's size and the caller's limit.
 */
import { memo, type ReactNode, type Ref, useState } from 'react';
import { Platform, TextInput, type TextInputProps, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { needsSystemFace } from '../../fonts/needsSystemFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { faceStyle, sizeByVariant } from '../Text/textStyle';
import { TextVariant } from '../Text/types';

export type InputProps = Omit<TextInputProps, 'style' | 'editable' | 'readOnly'> & {
  ref?: Ref<TextInput>;
  textVariant?: TextVariant;
  isDisabled?: boolean;
  /**
   * Stops editing, as `isDisabled` does, but without fading the field or marking it as disabled.
   */
  isReadOnly?: boolean;
  isError?: boolean;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  twClassName?: string;
  style?: ViewStyle;
  inputStyle?: TextStyle;
};

/** The average width of a letter relative to the font size. East Asian letters are as wide as they are high. */
const LETTER_WIDTH = 0.55;
/**
 * In points. A long placeholder isn't shrunk below this size.
 */
const SMALLEST_HINT = 13;

/** The scale at which the placeholder fills the field. `width` is the field's width divided by the font size. */
function getHintScale(hint = '', width: number): number | undefined {
  const wideLetters = hint.match(/[\u1100-\uffee]/g)?.length ?? 0;
  // Measured in font sizes: ten Latin letters count as 5.5, ten East Asian ones as 10.
  const length = wideLetters + (hint.length - wideLetters) * LETTER_WIDTH;
  // The width is 0 until the first layout, and undefined then means no adjustment.
  return width > 0 ? width / length : undefined;
}

/** A text field with optional accessories before and after the text. */
export const Input = memo(function Input({
  ref,
  textVariant = TextVariant.BodyMd,
  isDisabled = false,
  isReadOnly = false,
  isError = false,
  startAccessory,
  endAccessory,
  twClassName,
  style,
  inputStyle,
  onFocus,
  onBlur,
  ...props
}: InputProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(false);
  // An error takes precedence over focus. The idle border is transparent, not absent, so the
  // content doesn't shift when a colour appears.
  const ring = isError ? colors['error-default'] : isFocused ? colors['primary-default'] : 'transparent';
  // Checks the text that is visible: the value, or the placeholder while the value is empty.
  const isSystem = needsSystemFace(props.value || props.placeholder);
  // `lineHeight` is kept apart because only a multiline field gets it.
  const { lineHeight, ...text } = sizeByVariant[textVariant];
  const [width, setWidth] = useState(0);
  // Needs a `value` of exactly an empty string. Without a `value` prop the field can't tell
  // whether something has been typed, so the placeholder keeps its normal size.
  const isHintShown = props.placeholder && props.value === '' && !props.multiline;
  const hintScale = isHintShown ? getHintScale(props.placeholder, width / text.fontSize) : undefined;
  // While the placeholder shows, its own limit replaces the caller's. It is at least 1, because a
  // placeholder that is too long is handled by the font size below.
  const maxScale = hintScale === undefined ? props.maxFontSizeMultiplier : Math.max(1, hintScale);
  // With a font size of 16 and a width of 264, the field is 16.5 font sizes wide. Forty Latin
  // letters need 22, so the scale is 0.75 and the size 12, which is raised to 13. Twenty letters
  // need 11: the size stays 16, and the user's text setting may enlarge it up to 1.5 times.
  const fontSize = Math.min(text.fontSize, Math.max(SMALLEST_HINT, text.fontSize * (hintScale ?? 1)));

  // The colours come before `props`, so a caller can replace them. The scale limit, the layout
  // handler and `editable` come after it, because the placeholder's size and the disabled state
  // depend on them.
  return (
    <View
      style={[
        tw(
          'min-h-14 flex-row items-center gap-3 rounded-xl bg-section px-3.5',
          isDisabled && 'opacity-50',
          twClassName,
        ),
        { borderWidth: 2, borderColor: ring },
        style,
      ]}
    >
      {startAccessory}
      <TextInput
        ref={ref}
        placeholderTextColor={colors['text-alternative']}
        selectionColor={colors['primary-default']}
        cursorColor={colors['primary-default']}
        {...props}
        maxFontSizeMultiplier={maxScale}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        editable={!isDisabled && !isReadOnly}
        aria-disabled={isDisabled || undefined}
        {...(isError && Platform.OS === 'web' && { 'aria-invalid': true })}
        onFocus={(event) => {
          // The handlers are taken out of `props` so that the border's state changes first and the
          // caller's handler still runs.
          setIsFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setIsFocused(false);
          onBlur?.(event);
        }}
        style={[
          faceStyle(
            [
              { ...text, fontSize, color: colors['text-default'], fontWeight: '400' },
              props.multiline && { lineHeight },
              inputStyle,
            ],
            { isSystem, maxScale },
          ),
          { flex: 1, minWidth: 0, minHeight: 44, paddingVertical: 10, paddingHorizontal: 0 },
          // The field's border already shows the focus.
          Platform.OS === 'web' && ({ outlineStyle: 'none' } as object),
        ]}
      />
      {endAccessory}
    </View>
  );
});
