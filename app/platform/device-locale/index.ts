/*
 * Reads the locales anew on each call and keeps only their language tags.
 */
import { getLocales } from 'expo-localization';
import type { GetDeviceLocales } from './types';

export type { GetDeviceLocales } from './types';

export const getDeviceLocales: GetDeviceLocales = () => getLocales().map(({ languageTag }) => languageTag);
