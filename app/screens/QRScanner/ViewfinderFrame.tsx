import { HeaderStandard, Text, Theme, ThemeProvider, useTailwind, useTheme } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { QRScannerSelectorsIDs } from './testIds';

const FRAME_SIZE = 250;

type ViewfinderFrameProps = {
  title?: string;
  hint?: string;
  hintTestID?: string;
  onClose(): void;
  children: ReactNode;
};

/** Darkens the camera image except for the square where the code belongs. Dark in every theme. */
export function ViewfinderFrame(props: ViewfinderFrameProps) {
  return (
    <ThemeProvider theme={Theme.Dark}>
      <ShadedPicture {...props} />
    </ThemeProvider>
  );
}

function ShadedPicture({
  title = strings('qr_scanner.title'),
  hint = strings('qr_scanner.hint'),
  hintTestID,
  onClose,
  children,
}: ViewfinderFrameProps) {
  const tw = useTailwind();
  const { colors } = useTheme();
  const shade = { flex: 1, backgroundColor: colors.overlay.default };
  return (
    <View testID={QRScannerSelectorsIDs.CONTAINER} style={tw('flex-1 bg-default')}>
      {children}
      <View style={StyleSheet.absoluteFill}>
        <View style={shade}>
          <HeaderStandard includesTopInset title={title} onClose={onClose} />
        </View>
        <View style={tw('flex-row')}>
          <View style={shade} />
          <View style={{ width: FRAME_SIZE, height: FRAME_SIZE, borderWidth: 2, borderColor: colors.text.default }} />
          <View style={shade} />
        </View>
        <View style={shade}>
          <Text testID={hintTestID} twClassName="px-6 pt-6 text-center">
            {hint}
          </Text>
        </View>
      </View>
    </View>
  );
}
