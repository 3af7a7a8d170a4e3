/** As a key of a mask: the rule for every key that the mask does not name. As a rule: take that one. */
export const AllProperties: unique symbol = Symbol('all properties');

/** true copies the value, false gives the name of its type, and a mask goes on inside. */
export type Mask = { [key: string]: MaskRule; [AllProperties]?: MaskRule };
export type MaskRule = boolean | Mask | typeof AllProperties;

/** A copy of a record with no more of its values than the mask allows. */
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
