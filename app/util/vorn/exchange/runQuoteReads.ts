const MOST_AT_ONCE = 3;

/** Runs the reads a few at a time and returns their results in order. Rejects if any of them fails. */
export async function runQuoteReads<Result>(tasks: readonly (() => Promise<Result>)[]): Promise<Result[]> {
  const results: Result[] = [];
  let next = 0;
  const work = async () => {
    while (next < tasks.length) {
      const place = next++;
      results[place] = await tasks[place]!();
    }
  };
  await Promise.all(Array.from({ length: Math.min(MOST_AT_ONCE, tasks.length) }, work));
  return results;
}
