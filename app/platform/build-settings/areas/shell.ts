/*
 * Pairs three service URLs with local values, of which only the support site is independent of
 * `world`.
 */
import { type AreaSettings, world } from '../environment';

export const shellSettings = {
  flagsUrl: [process.env.EXPO_PUBLIC_FLAGS_URL, `${world}/flags`],
  geolocationUrl: [process.env.EXPO_PUBLIC_GEOLOCATION_URL, `${world}/geolocation`],
  supportUrl: [process.env.EXPO_PUBLIC_SUPPORT_URL, 'https://support.vornel.example'],
} satisfies AreaSettings;
