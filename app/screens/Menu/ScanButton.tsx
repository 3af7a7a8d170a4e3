/*
 * Draws a scan icon that shares `useOpenScanner` with the menu, so both open the scanner alike.
 */
import { ButtonIcon } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { useOpenScanner } from './useOpenScanner';

export function ScanButton() {
  const openScanner = useOpenScanner();
  return <ButtonIcon iconName="Scan" accessibilityLabel={strings('wallet.scan')} onPress={openScanner} />;
}
