/** The language tags from the phone's settings, the preferred one first. */
export type GetDeviceLocales = () => string[];
