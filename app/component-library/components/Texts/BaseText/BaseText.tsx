import { memo } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { useStyles } from '../../../hooks/useStyles';
import { Text, type TextProps } from '../Text';
import { styleSheet } from './BaseText.styles';

type Look = Exclude<keyof ReturnType<typeof styleSheet>, 'text'>;

type BaseTextProps = Omit<TextProps, 'variant' | 'color'> & { [Flag in Look]?: boolean };

const NO_VARS = {};

/**
 * A text whose style is combined from flags: `<BaseText bold small>`. If two conflict, the later one in the style sheet
 * wins.
 */
export const BaseText = memo(function BaseText({ style, ...props }: BaseTextProps) {
  const { styles } = useStyles(styleSheet, NO_VARS);
  const look: StyleProp<TextStyle>[] = [styles.text];
  const rest: Record<string, unknown> = { ...props };
  for (const name of Object.keys(styles) as Look[]) {
    if (props[name]) look.push(styles[name]);
    delete rest[name];
  }
  return <Text {...rest} style={[look, style]} />;
});
