/** The language tags that the phone's owner has chosen, the preferred one first. */
export type GetDeviceLocales = () => string[];
