export type ToastContent = {
  /** The line counts are absent until the words have been measured. */
  titleLineCount?: number;
  descriptionLineCount?: number;
  hasDescription: boolean;
  hasActionButton: boolean;
  hasTrailingTextButton: boolean;
};

/** Beside tall words the picture stands at their first line, not in their middle. */
export function shouldTopAlignToastContent({
  titleLineCount = 1,
  descriptionLineCount = 1,
  hasDescription,
  hasActionButton,
  hasTrailingTextButton,
}: ToastContent): boolean {
  if (hasTrailingTextButton || !hasDescription) return false;
  return titleLineCount > 1 || descriptionLineCount > 1 || hasActionButton;
}
