export type CurrentPriceColors = {
  lastValuePillColor?: string;
  currentPriceLineColorOverride?: string;
  lineColorOverride?: string;
  successColorOverride?: string;
  themeSuccessDefault: string;
};

/** The colour of the current price line: that of its label if set, else the most specific one given. */
export function resolveCurrentPriceColor(colors: CurrentPriceColors): string {
  return (
    colors.lastValuePillColor ??
    colors.currentPriceLineColorOverride ??
    colors.lineColorOverride ??
    colors.successColorOverride ??
    colors.themeSuccessDefault
  );
}

/** Turns "#abc" with 0.3 into "rgba(170, 187, 204, 0.3)". Other colour formats are returned unchanged. */
export function hexToRgba(color: string, alpha: number): string {
  const bare = color.replace(/^#/, '');
  const digits = bare.length === 3 ? [...bare].map((digit) => digit + digit).join('') : bare.slice(0, 6);
  if (!/^[\da-f]{6}$/i.test(digits)) return color;
  const [red, green, blue] = [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
  return `rgba(${red}, ${green}, ${blue}, ${alpha})`;
}
