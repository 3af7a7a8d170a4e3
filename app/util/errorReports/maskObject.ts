/**
 * As a key of a mask, it holds the rule for all keys that the mask does not name. As a rule, it refers to that rule.
 */
export const AllProperties: unique symbol = Symbol('all properties');

/** true copies the value, false replaces it by the name of its type, and a mask is applied to the object inside. */
export type Mask = { [key: string]: MaskRule; [AllProperties]?: MaskRule };
export type MaskRule = boolean | Mask | typeof AllProperties;

/** Copies an object with only the values that the mask allows. */
export function maskObject(object: unknown, mask: Mask): Record<string, unknown> {
  const masked: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(object || {})) {
    const ownRule = Object.hasOwn(mask, key) ? mask[key] : undefined;
    const rule = ownRule === undefined || ownRule === AllProperties ? mask[AllProperties] : ownRule;
    if (rule === true) masked[key] = value;
    else if (typeof rule === 'object') masked[key] = maskObject(value, rule);
    else if (!rule) masked[key] = value === null ? 'null' : typeof value;
  }
  return masked;
}
