import { strings, type TextKey } from '~/locales/i18n';
import { links } from '~/platform/links';
import { showAlert } from '~/util/alert';

/** Protocols that a browser tab may load. */
export const protocolAllowList: readonly string[] = ['https:', 'http:'];
/** Protocols that a browser tab passes on to other apps. */
export const trustedProtocolToDeeplink: readonly string[] = ['mailto:', 'tel:'];

/** Opens an address in the app that the phone has for its protocol. */
export function allowLinkOpen(url: string): void {
  links.open(url).catch(() => showAlert({ title: strings('browser.no_app') }));
}

/** The question shown before a link with an uncommon protocol opens another app. */
export function getAlertMessage(
  protocol: string,
  translate: (key: TextKey, values: Record<string, string>) => string,
): string {
  return translate('browser.protocol_alert', { protocol: protocol.replace(/:$/, '') });
}
