/**
 * Resolves at a moment in the middle of `work`. If the work ends first, the moment would never come, so this fails with
 * the work's error, or with the one that `readError` finds.
 */
export function awaitMoment(
  moment: Promise<void>,
  work: Promise<unknown>,
  readError: () => unknown = () => undefined,
): Promise<void> {
  const ended = work.then(() => {
    throw readError() ?? new Error('The work has ended before the awaited moment');
  });
  return Promise.race([moment, ended]);
}
