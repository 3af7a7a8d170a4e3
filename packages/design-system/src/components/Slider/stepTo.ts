/** The value at a part of the range, rounded to the nearest step without floating-point errors. */
export function stepTo({
  part,
  minimum,
  maximum,
  step,
}: {
  part: number;
  minimum: number;
  maximum: number;
  step: number;
}): number {
  'worklet';
  const exact = minimum + Math.min(1, Math.max(0, part)) * (maximum - minimum);
  if (!(step > 0)) return exact;
  const stepped = minimum + Math.round((exact - minimum) / step) * step;
  return Math.min(maximum, Math.max(minimum, Number(stepped.toFixed(10))));
}

/** The part of the range nearest to `part`, or `part` itself when there are none. */
export function nearestOf(parts: readonly number[], part: number): number {
  'worklet';
  return parts.reduce((best, one) => (Math.abs(one - part) < Math.abs(best - part) ? one : best), parts[0] ?? part);
}

/** The mark that a move has reached or crossed; the last one when there are several. */
export function markAt({
  marks,
  from,
  to,
}: {
  marks: readonly { value: number }[];
  from: number;
  to: number;
}): number | undefined {
  const crossed = marks
    .map(({ value }) => value)
    .filter((value) => (to > from ? value > from && value <= to : value < from && value >= to));
  if (crossed.length === 0) return undefined;
  return to > from ? Math.max(...crossed) : Math.min(...crossed);
}
