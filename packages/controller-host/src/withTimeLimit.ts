/**
 * The work's outcome, or that of `whenLate` (a result or a throw) once the time is up. The work itself goes on unheard.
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
