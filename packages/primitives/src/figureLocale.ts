let figureLocale = 'en-US';

/** The language in which packages write figures for people. What is stored, sent or parsed is written in "en-US". */
export const getFigureLocale = (): string => figureLocale;

/** The app tells its language here whenever it changes. */
export function setFigureLocale(locale: string): void {
  figureLocale = locale;
}
