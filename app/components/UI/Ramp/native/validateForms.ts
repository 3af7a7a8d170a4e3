/*
 * Checks the forms for personal details and address, and gives back one translated text for each
 * field that fails. Both validators pass their fields through check and then drop the undefined
 * results, so a valid form yields an object without keys. The date of birth is first converted to
 * the provider's format, because its pattern is applied to that text and not to the timestamp.
 */
import { withoutUndefined } from '@nembra/primitives';
import { VALIDATION_REGEX } from '~/constants/deposit';
import { strings } from '~/locales/i18n';

export type BasicInfoForm = {
  firstName: string;
  lastName: string;
  /** With the country prefix: "+14155550100". */
  mobileNumber: string;
  /** A timestamp in milliseconds, as text. */
  dob: string;
  ssn?: string;
};
export type AddressForm = { addressLine1: string; addressLine2: string; city: string; state: string; postCode: string };
/**
 * A missing key means that the field has no error.
 */
export type FormErrors<Form> = { [Field in keyof Form]?: string };

/** Formats a date as the provider expects it: "31-12-1990". */
export function timestampToTransakFormat(timestamp: string): string {
  const date = new Date(Number(timestamp));
  // Number turns blank text into 0, which would pass as a date in 1970, so blank text is tested
  // separately.
  if (!timestamp.trim() || Number.isNaN(date.getTime())) return '';
  const pad = (value: number) => String(value).padStart(2, '0');
  // Months count from zero, so December is 11 and becomes 12. The parts are read in the device's
  // time zone, so the timestamp must be made in the same zone to keep its day.
  return `${pad(date.getDate())}-${pad(date.getMonth() + 1)}-${date.getFullYear()}`;
}

/**
 * A date that cannot be read is formatted as an empty string, which check treats as missing; that
 * is why both of its texts say "invalid". The SSN is only checked for presence, and only when it
 * is required.
 */
export function validateBasicInfo(form: BasicInfoForm, isSsnRequired: boolean): FormErrors<BasicInfoForm> {
  const text = (key: Parameters<typeof strings>[0]) => strings(key);
  return withoutUndefined({
    firstName: check(form.firstName, VALIDATION_REGEX.firstName, {
      required: text('deposit.basic_info.first_name_required'),
      invalid: text('deposit.basic_info.first_name_invalid'),
    }),
    lastName: check(form.lastName, VALIDATION_REGEX.lastName, {
      required: text('deposit.basic_info.last_name_required'),
      invalid: text('deposit.basic_info.last_name_invalid'),
    }),
    mobileNumber: check(form.mobileNumber, VALIDATION_REGEX.mobileNumber, {
      required: text('deposit.basic_info.mobile_number_required'),
      invalid: text('deposit.basic_info.mobile_number_invalid'),
    }),
    dob: form.dob.trim()
      ? check(timestampToTransakFormat(form.dob), VALIDATION_REGEX.dateOfBirth, {
          required: text('deposit.basic_info.dob_invalid'),
          invalid: text('deposit.basic_info.dob_invalid'),
        })
      : text('deposit.basic_info.dob_required'),
    ssn: isSsnRequired && !form.ssn?.trim() ? text('deposit.basic_info.ssn_required') : undefined,
  });
}

/**
 * The second address line has no "required" text, so leaving it blank is accepted, but a filled
 * one must still match its pattern.
 */
export function validateAddress(form: AddressForm): FormErrors<AddressForm> {
  const text = (key: Parameters<typeof strings>[0]) => strings(key);
  return withoutUndefined({
    addressLine1: check(form.addressLine1, VALIDATION_REGEX.addressLine1, {
      required: text('deposit.enter_address.address_line_1_required'),
      invalid: text('deposit.enter_address.address_line_1_invalid'),
    }),
    addressLine2: check(form.addressLine2, VALIDATION_REGEX.addressLine2, {
      invalid: text('deposit.enter_address.address_line_2_invalid'),
    }),
    city: check(form.city, VALIDATION_REGEX.city, {
      required: text('deposit.enter_address.city_required'),
      invalid: text('deposit.enter_address.city_invalid'),
    }),
    state: check(form.state, VALIDATION_REGEX.state, {
      required: text('deposit.enter_address.state_required'),
      invalid: text('deposit.enter_address.state_invalid'),
    }),
    postCode: check(form.postCode, VALIDATION_REGEX.postCode, {
      required: text('deposit.enter_address.postal_code_required'),
      invalid: text('deposit.enter_address.postal_code_invalid'),
    }),
  });
}

/**
 * Blank values never reach the pattern. Other values are tested untrimmed, so the pattern also
 * sees spaces at the ends. A pattern must not have the "g" flag, or test would remember its
 * position between calls.
 */
function check(value: string, pattern: RegExp, texts: { required?: string; invalid: string }): string | undefined {
  if (!value.trim()) return texts.required;
  return pattern.test(value) ? undefined : texts.invalid;
}
