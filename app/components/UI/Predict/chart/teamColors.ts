const LEAST_CONTRAST = 1.8;
const LEAST_DISTANCE = 90;

/** The team colours for lines on a background; none if one is hard to see or two look alike. */
export function getTeamColors(
  colors: readonly (string | undefined)[],
  background: string | undefined,
): (string | undefined)[] {
  const none = colors.map(() => undefined);
  const ground = readColor(background);
  const known = colors.filter((color) => color !== undefined).map(readColor);
  if (!ground || known.some((color) => !color)) return none;
  const areSeen = known.every((color) => getContrast(color!, ground) >= LEAST_CONTRAST);
  const areApart = known.every((color, index) =>
    known.slice(index + 1).every((other) => getDistance(color!, other!) >= LEAST_DISTANCE),
  );
  return areSeen && areApart ? [...colors] : none;
}

/** The contrast from which a small mark is easy to see. */
const MARK_CONTRAST = 3;
const STEPS = 10;

/** Makes a team colour lighter or darker until a small mark in it is easy to see on the background. */
export function toSeenColor(color: string, background: string | undefined): string {
  const [own, ground] = [readColor(color), readColor(background)];
  if (!own || !ground) return color;
  const end = getLuminance(ground) < 0.2 ? 255 : 0;
  const mixes = Array.from({ length: STEPS }, (_, step) =>
    own.map((part) => Math.round(part + ((end - part) * step) / STEPS)),
  );
  const seen = mixes.find((mix) => getContrast(mix as unknown as Color, ground) >= MARK_CONTRAST);
  return seen ? `#${seen.map((part) => part.toString(16).padStart(2, '0')).join('')}` : color;
}

type Color = readonly [red: number, green: number, blue: number];

function readColor(text = ''): Color | undefined {
  const digits = /^#([\da-f]{6})$/i.exec(text)?.[1];
  if (!digits) return undefined;
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
  return [red, green, blue];
}

const getDistance = (one: Color, other: Color) => Math.hypot(...one.map((part, index) => part - other[index]!));

function getLuminance(color: Color): number {
  const [red = 0, green = 0, blue = 0] = color.map((part) => {
    const share = part / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function getContrast(one: Color, other: Color): number {
  const [light, dark] = [getLuminance(one), getLuminance(other)].sort((a, b) => b - a) as [number, number];
  return (light + 0.05) / (dark + 0.05);
}
