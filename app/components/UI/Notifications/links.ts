import { BuildConstants } from '~/constants/BuildConstants';
import { PROTOCOLS } from '~/constants/deeplinks';
import { handleDeeplink, isInternalDeepLink } from '~/core/DeeplinkManager';
import { links } from '~/platform/links';
import { AppLogger } from '~/util/logger';
import { getURLProtocol } from '~/util/urls';

/** Notifications are untrusted text: only https links are opened, and none that hides its host behind a user name. */
export function canOpenNotificationLink(url: string): boolean {
  if (getURLProtocol(url) !== PROTOCOLS.HTTPS || !URL.canParse(url)) return false;
  const { username, password } = new URL(url);
  return !username && !password;
}

/** Opens the app's own links in the app, and other pages outside. Never throws. */
export function openNotificationLink(url: string): void {
  if (!canOpenNotificationLink(url)) return;
  if (isInternalDeepLink(url)) handleDeeplink(url, BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK);
  else links.open(url).catch((error) => AppLogger.log('The link of a notification could not be opened', error));
}
