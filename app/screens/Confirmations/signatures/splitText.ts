/** Ends at a blank or at the end of the text; splits only words that are longer than a piece. */
const PIECE = /.{1,1000}(?=\s|$)|.{1,1000}/gsu;

/**
 * Splits a text into pieces for separate layout. The layout time of one unbroken word grows with the square of its
 * length, so a long word would freeze the screen for minutes.
 */
export const splitText = (text: string): string[] => text.match(PIECE) ?? [''];
