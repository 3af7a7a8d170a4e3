let count = 0;
const answered = new Map<string, number>();

/**
 * Orders requests whose answers are stored in the same place, even if different screens make them: a late answer to an
 * earlier request must not replace the answer to a later one.
 */
export function startReading(place: string): { isOvertaken(): boolean; noteAnswer(): void } {
  count += 1;
  const reading = count;
  return {
    isOvertaken: () => reading < (answered.get(place) ?? 0),
    noteAnswer: () => void answered.set(place, reading),
  };
}
