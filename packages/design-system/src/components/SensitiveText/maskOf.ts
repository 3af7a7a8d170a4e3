/** Each value is the number of dots. */
export const SensitiveTextLength = { Short: 6, Medium: 9, Long: 12, ExtraLong: 20 } as const;
export type SensitiveTextLength = (typeof SensitiveTextLength)[keyof typeof SensitiveTextLength];

/** A mask whose length does not depend on the hidden text. */
export function maskOf(length: SensitiveTextLength): string {
  return '•'.repeat(length);
}
