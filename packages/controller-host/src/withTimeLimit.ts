/**
 * The result of the work, or that of `whenLate` (which may throw) when the time is up. The work continues, and its
 * result is ignored.
 */
export async function withTimeLimit<Result, Late = never>(
  work: Promise<Result>,
  limitMs: number,
  whenLate: () => Late,
): Promise<Result | Late> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise((resolve) => {
    timer = setTimeout(resolve, limitMs);
  }).then(whenLate);
  try {
    return await Promise.race([work, late]);
  } finally {
    clearTimeout(timer);
  }
}
