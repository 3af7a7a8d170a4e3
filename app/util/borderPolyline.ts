/** A closed line along a border. `cum` holds the length of the line up to each of its `n` points. */
export type BorderPolyline = { xs: number[]; ys: number[]; cum: number[]; n: number; perimeter: number };

const CHORDS = 12;
const LEAST_RADIUS = 0.000001;

/** The middle of the stroke of a rounded border, from its lower left corner clockwise. */
export function buildRoundedRectBorderPolyline(
  width: number,
  height: number,
  radius: number,
  strokeWidth: number,
): BorderPolyline {
  const inset = strokeWidth / 2;
  const r = Math.max(radius - inset, LEAST_RADIUS);
  const [left, top, right, bottom] = [inset, inset, width - inset, height - inset];
  const xs: number[] = [];
  const ys: number[] = [];
  const add = (x: number, y: number) => {
    if (xs.length === 0 || x !== xs.at(-1) || y !== ys.at(-1)) {
      xs.push(x);
      ys.push(y);
    }
  };
  // Adds a quarter circle, clockwise on the screen. `from` is its start angle in quarter turns.
  const addArc = (centerX: number, centerY: number, from: number) => {
    for (let chord = 0; chord <= CHORDS; chord++) {
      const angle = (from + chord / CHORDS) * (Math.PI / 2);
      add(centerX + r * Math.cos(angle), centerY + r * Math.sin(angle));
    }
  };

  add(left, bottom - r);
  addArc(left + r, top + r, 2);
  addArc(right - r, top + r, 3);
  addArc(right - r, bottom - r, 0);
  addArc(left + r, bottom - r, 1);
  add(xs[0]!, ys[0]!);

  const cum = [0];
  for (let i = 1; i < xs.length; i++) cum.push(cum[i - 1]! + Math.hypot(xs[i]! - xs[i - 1]!, ys[i]! - ys[i - 1]!));
  return { xs, ys, cum, n: xs.length, perimeter: cum.at(-1)! };
}

/** Runs on the animation thread for every frame, so it allocates nothing but its result. */
export function pointAtLengthOnBorderPolyline(
  length: number,
  xs: readonly number[],
  ys: readonly number[],
  cum: readonly number[],
  n: number,
  perimeter: number,
): { x: number; y: number } {
  'worklet';
  // Use the remainder, not a loop: with an infinite length a loop would never end.
  let way = length;
  if (way > perimeter || way < 0) way = ((way % perimeter) + perimeter) % perimeter || (way > 0 ? perimeter : 0);
  if (n < 2 || !(way > 0)) return { x: xs[0] ?? 0, y: ys[0] ?? 0 };
  if (way >= perimeter) return { x: xs[n - 1]!, y: ys[n - 1]! };
  let low = 0;
  let high = n - 2;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (cum[middle + 1]! < way) low = middle + 1;
    else high = middle;
  }
  const span = cum[low + 1]! - cum[low]!;
  const part = span > 0 ? (way - cum[low]!) / span : 0;
  return { x: xs[low]! + part * (xs[low + 1]! - xs[low]!), y: ys[low]! + part * (ys[low + 1]! - ys[low]!) };
}
