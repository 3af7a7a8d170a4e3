export const fiatOnRampTexts = {} as const;
