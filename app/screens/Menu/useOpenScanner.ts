import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createQRScannerNavDetails, QRTabSwitcherScreens } from '~/screens/QRScanner';
import { actOnScan } from './actOnScan';

/** Opens the scanner for any kind of code, and performs the code's action. */
export function useOpenScanner(): () => void {
  const navigation = useNavigation<NavigationReference>();
  return () =>
    navigation.navigate(
      ...createQRScannerNavDetails({
        initialScreen: QRTabSwitcherScreens.Scanner,
        onScanSuccess: (data, content) => actOnScan({ data, content, navigation }),
      }),
    );
}
