import { buildSettings } from '~/platform/build-settings';

/** URLs that the service returns for profiles without an image. */
const KNOWN_DEFAULT_AVATAR_URLS = [`${buildSettings.socialUrl}/images/default-avatar.png`];

/**
 * Whether the trader has chosen this image. Others get one generated from their address, which is easier to recognise.
 */
export function hasRealAvatar(url: string | null | undefined): url is string {
  return Boolean(url) && !KNOWN_DEFAULT_AVATAR_URLS.includes(url as string);
}
