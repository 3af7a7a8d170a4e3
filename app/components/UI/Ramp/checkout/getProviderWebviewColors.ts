import { brandColor, darkTheme, lightTheme } from '@nembra/design-system';
import { colors } from '~/component-library/styles';

const PAGES = [
  { name: 'transak', dark: colors.transakCheckoutDark },
  { name: 'moonpay', dark: colors.moonpayCheckoutDark },
  { name: 'banxa', dark: colors.banxaCheckoutDark },
];

/** The background colour of a provider's page, so that nothing flashes before the page is drawn. */
export function getProviderWebviewColors(providerName: string | undefined, isDark: boolean): string {
  const name = providerName?.toLowerCase() ?? '';
  const page = PAGES.find((one) => name.includes(one.name));
  if (page) return isDark ? page.dark : brandColor.white;
  return isDark ? darkTheme.colors.background.alternative : lightTheme.colors.background.default;
}
