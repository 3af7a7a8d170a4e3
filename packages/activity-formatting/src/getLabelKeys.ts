/** The text keys of title and description for a kind of item in a status. */
export function getLabelKeys({ type, status }: { type?: string; status?: string }) {
  const stem = type && status ? `activity_${type}_${status}` : 'activity_fallback';
  return { title: { key: `${stem}_title` }, description: { key: `${stem}_description` } };
}
