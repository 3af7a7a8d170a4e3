import type { AppTheme } from '@nembra/design-system';
import { StyleSheet } from 'react-native';

export const styleSheet = ({ theme: { colors } }: { theme: AppTheme }) =>
  StyleSheet.create({
    text: { color: colors.text.default, marginVertical: 2, fontSize: 14, lineHeight: undefined },
    centered: { textAlign: 'center' },
    right: { textAlign: 'right' },
    red: { color: colors.error.default },
    orange: { color: colors.warning.default },
    black: { color: colors.text.default },
    bold: { fontWeight: '600' },
    blue: { color: colors.primary.default },
    green: { color: colors.success.default },
    grey: { color: colors.text.alternative },
    primary: { color: colors.text.default },
    muted: { color: colors.text.muted },
    small: { fontSize: 12 },
    big: { fontSize: 16 },
    bigger: { fontSize: 18 },
    upper: { textTransform: 'uppercase' },
    disclaimer: { fontStyle: 'italic', letterSpacing: 0.15 },
    modal: { color: colors.text.default, fontSize: 16, lineHeight: 22.4 },
    infoModal: { lineHeight: 20, marginVertical: 6 },
    link: { color: colors.primary.default },
    strikethrough: { textDecorationLine: 'line-through' },
    underline: { textDecorationLine: 'underline' },
    noMargin: { marginVertical: 0 },
  });
