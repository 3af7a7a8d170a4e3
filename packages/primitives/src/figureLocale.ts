let figureLocale = 'en-US';

/** The locale of the numbers that packages show. Numbers that are stored, sent or parsed use "en-US". */
export const getFigureLocale = (): string => figureLocale;

/** Called by the app whenever its language changes. */
export function setFigureLocale(locale: string): void {
  figureLocale = locale;
}
