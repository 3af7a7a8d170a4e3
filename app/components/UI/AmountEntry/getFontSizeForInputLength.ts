const SIZES = [
  { upTo: 10, fontSize: 60 },
  { upTo: 12, fontSize: 48 },
  { upTo: 18, fontSize: 32 },
  { upTo: 24, fontSize: 24 },
  { upTo: 32, fontSize: 18 },
];
const SMALLEST = 12;

/** Long amounts get a smaller font, so that no digit is cut. */
export function getFontSizeForInputLength(length: number): number {
  return SIZES.find(({ upTo }) => length <= upTo)?.fontSize ?? SMALLEST;
}
