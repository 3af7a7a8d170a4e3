/**
 * Divides `count` ticks in proportion to the parts. All ticks are used, and every part above zero gets at least one,
 * so that a small holding stays visible.
 */
export function spreadTicks(parts: readonly number[], count: number): number[] {
  const sizes = parts.map((part) => (part > 0 && Number.isFinite(part) ? part : 0));
  const whole = sizes.reduce((sum, size) => sum + size, 0);
  if (whole === 0) return sizes.map(() => 0);

  const exact = sizes.map((size) => (size / whole) * count);
  const ticks = exact.map((share, index) => (sizes[index] ? Math.max(1, Math.floor(share)) : 0));
  const lack = (index: number) => (exact[index] ?? 0) - (ticks[index] ?? 0);
  const indices = sizes.flatMap((size, index) => (size ? [index] : []));

  let left = count - ticks.reduce((sum, given) => sum + given, 0);
  while (left !== 0) {
    const isMissing = left > 0;
    const candidates = isMissing ? indices : indices.filter((index) => (ticks[index] ?? 0) > 1);
    if (candidates.length === 0) break;
    const next = candidates.reduce((best, index) => {
      const isBetter = isMissing ? lack(index) > lack(best) : lack(index) < lack(best);
      return isBetter ? index : best;
    });
    ticks[next] = (ticks[next] ?? 0) + (isMissing ? 1 : -1);
    left += isMissing ? -1 : 1;
  }
  return ticks;
}
