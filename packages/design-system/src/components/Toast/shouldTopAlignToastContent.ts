export type ToastContent = {
  /** Undefined until the text has been measured. */
  titleLineCount?: number;
  descriptionLineCount?: number;
  hasDescription: boolean;
  hasActionButton: boolean;
  hasTrailingTextButton: boolean;
};

/** Beside a tall text the picture is aligned with the first line instead of the middle. */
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
