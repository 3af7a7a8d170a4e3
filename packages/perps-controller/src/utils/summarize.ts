/** The result of a batch operation, which succeeds when at least one entry does. */
export function summarize<Entry extends { success: boolean }>(
  results: Entry[],
): { success: boolean; successCount: number; failureCount: number; results: Entry[] } {
  const successCount = results.filter(({ success }) => success).length;
  return { success: successCount > 0, successCount, failureCount: results.length - successCount, results };
}
