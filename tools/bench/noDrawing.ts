/**
 * Replaces the libraries for drawing and navigation when the Engine runs without a screen: some of its modules import
 * them.
 */
export const Platform = { OS: 'web', select: (forms: Record<string, unknown>) => forms.web ?? forms.default };
export const StyleSheet = { create: (styles: object) => styles };
