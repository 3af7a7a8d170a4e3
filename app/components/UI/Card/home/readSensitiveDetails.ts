import * as v from 'valibot';

const text = v.nullish(v.union([v.string(), v.pipe(v.number(), v.transform(String))]));
const Schema = v.object({ pan: v.string(), cvv2: text, cvv: text, expiryMonth: text, expiryYear: text });

export type CardSecrets = { number: string; code?: string; expiry?: string };

/** Reads the card's details from the issuer's answer. They are kept only on the screen. */
export function readSensitiveDetails(answer: unknown): CardSecrets {
  const result = v.safeParse(Schema, answer);
  // The schema's own error would repeat the secret answer.
  if (!result.success) throw new Error('The details of the card cannot be read');
  const { pan, cvv2, cvv, expiryMonth, expiryYear } = result.output;
  return {
    number: pan.replace(/\s/g, '').replace(/.{4}(?=.)/g, '$& '),
    code: cvv2 ?? cvv ?? undefined,
    expiry: expiryMonth && expiryYear ? `${expiryMonth.padStart(2, '0')}/${expiryYear.slice(-2)}` : undefined,
  };
}
