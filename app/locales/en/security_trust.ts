export const securityTrustTexts = {} as const;
