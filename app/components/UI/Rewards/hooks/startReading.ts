let count = 0;
const answered = new Map<string, number>();

/**
 * For what several parts of the screens read into the same place of the store. What a later reading has brought must not
 * be undone by the late answer to an earlier one.
 */
export function startReading(place: string): { isOvertaken(): boolean; noteAnswer(): void } {
  count += 1;
  const reading = count;
  return {
    isOvertaken: () => reading < (answered.get(place) ?? 0),
    noteAnswer: () => void answered.set(place, reading),
  };
}
