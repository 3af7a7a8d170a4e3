/** The measures that every screen shares, in points. */
export const layout = {
  /** One step of the spacing props and classes. */
  step: 4,
  /** From a screen's edge to its content. */
  gutter: 24,
  /** Where a screen's figure or question starts, so that the eye rests while pages change. */
  axis: 112,
  row: 72,
  avatar: 40,
  button: 56,
  /** The least that a finger needs. */
  touch: 44,
  /** The app's width in a wide window. */
  phoneWidth: 430,
  radius: { small: 8, medium: 12, large: 16, sheet: 24, full: 9999 },
} as const;
