import { strings, type TextKey } from '~/locales/i18n';
import { links } from '~/platform/links';
import { showAlert } from '~/util/alert';

/** What a tab loads. */
export const protocolAllowList: readonly string[] = ['https:', 'http:'];
/** What a tab hands to the phone. */
export const trustedProtocolToDeeplink: readonly string[] = ['mailto:', 'tel:'];

/** Opens an address with the app that is made for it. */
export function allowLinkOpen(url: string): void {
  links.open(url).catch(() => showAlert({ title: strings('browser.no_app') }));
}

/** What is said before a link of an unusual kind opens another app. */
export function getAlertMessage(
  protocol: string,
  translate: (key: TextKey, values: Record<string, string>) => string,
): string {
  return translate('browser.protocol_alert', { protocol: protocol.replace(/:$/, '') });
}
