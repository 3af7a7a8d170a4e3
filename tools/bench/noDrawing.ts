/** Stands for the libraries that draw and navigate, where the Engine runs without a screen: some of its modules name them. */
export const Platform = { OS: 'web', select: (forms: Record<string, unknown>) => forms.web ?? forms.default };
export const StyleSheet = { create: (styles: object) => styles };
