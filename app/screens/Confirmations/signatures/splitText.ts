/** Up to a blank or the end; within a word only where it is longer. */
const PIECE = /.{1,1000}(?=\s|$)|.{1,1000}/gsu;

/**
 * Pieces that can be laid out one by one. Laying out one unbroken word takes time by the square of its length: a long one
 * would hold the screen for minutes.
 */
export const splitText = (text: string): string[] => text.match(PIECE) ?? [''];
