import { buildSettings } from '~/platform/build-settings';

/** What the service names for a profile without a picture. */
const KNOWN_DEFAULT_AVATAR_URLS = [`${buildSettings.socialUrl}/images/default-avatar.png`];

/** Whether a trader has chosen the picture. All others are better told apart by the one that follows from their address. */
export function hasRealAvatar(url: string | null | undefined): url is string {
  return Boolean(url) && !KNOWN_DEFAULT_AVATAR_URLS.includes(url as string);
}
