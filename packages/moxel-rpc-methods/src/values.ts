/*
 * Valibot schemas for short texts, JSON values and durations.
 */
import { isEqualJson, type Json } from '@nembra/primitives';
import * as v from 'valibot';

export const TextSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(500));

/** Only values that JSON preserves unchanged. */
export const JsonSchema = v.custom<Json>((value) => {
  try {
    // NaN comes back from JSON as null, so it is refused.
    return value !== undefined && isEqualJson(value, JSON.parse(JSON.stringify(value)));
  } catch {
    return false;
  }
});

/**
 * `P1DT12H` and `PT1.5S` pass; `P` and `P1DT` fail.
 */
const DURATION = /^P(?!$)(\d+Y)?(\d+M)?(\d+W)?(\d+D)?(T(?=\d)(\d+H)?(\d+M)?(\d+(\.\d+)?S)?)?$/;
export const DurationSchema = v.pipe(
  v.string(),
  v.check((text) => DURATION.test(text), 'Not a valid ISO 8601 duration'),
);
