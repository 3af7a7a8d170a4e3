/** Puts each slide at its requested position. The others fill the gaps in their order. */
export function orderByCardPlacement<Slide extends { cardPlacement?: number | string }>(
  slides: readonly Slide[],
): Slide[] {
  // A map, not an array: the service could request position one billion.
  const placed = new Map<number, Slide>();
  const unplaced: Slide[] = [];
  for (const slide of slides) {
    const place = readPlace(slide.cardPlacement);
    if (place === undefined) unplaced.push(slide);
    else placed.set(Math.max(0, Math.floor(place) - 1), slide);
  }
  const ordered: Slide[] = [];
  let next = 0;
  for (const place of [...placed.keys()].sort((one, other) => one - other)) {
    const gap = place - next;
    ordered.push(...unplaced.splice(0, gap), placed.get(place) as Slide);
    next = place + 1;
  }
  return [...ordered, ...unplaced];
}

function readPlace(placement: number | string | undefined): number | undefined {
  const place = typeof placement === 'string' && placement.trim() ? Number(placement) : placement;
  return typeof place === 'number' && Number.isFinite(place) ? place : undefined;
}
