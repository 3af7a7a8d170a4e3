import { BuildConstants } from '~/constants/BuildConstants';
import { PROTOCOLS } from '~/constants/deeplinks';
import { handleDeeplink, isInternalDeepLink } from '~/core/DeeplinkManager';
import { links } from '~/platform/links';
import { AppLogger } from '~/util/logger';
import { getURLProtocol } from '~/util/urls';

/** A notification is a stranger's text: it leads to pages on the web and nowhere else, and none hides its host behind a name. */
export function canOpenNotificationLink(url: string): boolean {
  if (getURLProtocol(url) !== PROTOCOLS.HTTPS || !URL.canParse(url)) return false;
  const { username, password } = new URL(url);
  return !username && !password;
}

/** Opens a page of the app by one of its own links, and any other page outside of the app. Never fails. */
export function openNotificationLink(url: string): void {
  if (!canOpenNotificationLink(url)) return;
  if (isInternalDeepLink(url)) handleDeeplink(url, BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK);
  else links.open(url).catch((error) => AppLogger.log('The link of a notification could not be opened', error));
}
