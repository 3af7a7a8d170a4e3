/*
 * Adapts the design system's input to a single `style` prop, as React Native's own text input has.
 * The style is flattened and split between the text and its box, and the text variant is
 * translated by a lookup.
 */
import { Input } from '@nembra/design-system';
import { memo, type Ref } from 'react';
import { StyleSheet, type TextInput, type TextStyle } from 'react-native';
import { DEFAULT_TEXT_VARIANT } from '../../Texts/Text';
import { LOOK_BY_TEXTVARIANT } from '../../Texts/Text/constants';
import type { BaseInputProps } from './types';

export const INPUT_TEST_ID = 'input';

/**
 * Spread before the box styles, so a caller's own border colour or opacity still wins.
 */
const UNCHANGED = { borderColor: 'transparent', opacity: 1 };

export const BaseInput = memo(function BaseInput({
  textVariant = DEFAULT_TEXT_VARIANT,
  isReadonly,
  isStateStylesDisabled,
  style,
  ...props
}: BaseInputProps & { ref?: Ref<TextInput> }) {
  // Text styles go to the text, all other styles to the box around it.
  const { color, fontSize, fontWeight, fontFamily, letterSpacing, lineHeight, textAlign, ...box } =
    StyleSheet.flatten(style) ?? {};
  // A style of `{ color: 'red', padding: 8 }` puts the colour here and the padding in `box`. Keys
  // that were not set are undefined and are filtered out below, so they cannot override the
  // input's own text style.
  const text: TextStyle = { color, fontSize, fontWeight, fontFamily, letterSpacing, lineHeight, textAlign };
  return (
    <Input
      testID={INPUT_TEST_ID}
      {...props}
      textVariant={LOOK_BY_TEXTVARIANT[textVariant].variant}
      isReadOnly={isReadonly}
      style={{ ...(isStateStylesDisabled && UNCHANGED), ...box }}
      inputStyle={Object.fromEntries(Object.entries(text).filter(([, value]) => value !== undefined))}
    />
  );
});
