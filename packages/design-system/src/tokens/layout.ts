/** The measures of every screen, in points. */
export const layout = {
  /** One step of the spacing props and classes. */
  step: 4,
  /** The distance from a screen's edge to its content. */
  gutter: 24,
  /** The height at which a screen's main amount or question begins, so that it does not move between screens. */
  axis: 112,
  row: 72,
  avatar: 40,
  button: 56,
  /** The minimum touch size. */
  touch: 44,
  /** The app's width in a wide window. */
  phoneWidth: 430,
  radius: { small: 8, medium: 12, large: 16, sheet: 24, full: 9999 },
} as const;
