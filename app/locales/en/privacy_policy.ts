export const privacyPolicyTexts = {} as const;
