export { validateEmail } from '~/util/validateEmail';

const LEAST_PASSWORD_LENGTH = 15;
const LEAST_AGE = 18;

/** Whether the issuer accepts a password. */
export function validatePassword(password: string): boolean {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: the pattern looks for control characters
  return password.length >= LEAST_PASSWORD_LENGTH && !/[\x00-\x1f\x7f]| {2}/.test(password);
}

/** Whether a person with this date of birth is of age today, by the phone's calendar. */
export function validateDateOfBirth(time: number | undefined): boolean {
  const born = new Date(time ?? Number.NaN);
  const today = new Date();
  if (Number.isNaN(born.getTime()) || born > today) return false;
  const hadBirthday =
    today.getMonth() > born.getMonth() || (today.getMonth() === born.getMonth() && today.getDate() >= born.getDate());
  return today.getFullYear() - born.getFullYear() - (hadBirthday ? 0 : 1) >= LEAST_AGE;
}

/** Converts a time in milliseconds, given as text, to a date such as 1990-12-09. */
export function formatDateOfBirth(text: string | undefined): string {
  const day = new Date(text?.trim() ? Number(text) : Number.NaN);
  if (Number.isNaN(day.getTime())) return '';
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`;
}

export const validatePhoneNumber = (number: string): boolean => /^\d{4,15}$/.test(number);
export const validateSsn = (ssn: string): boolean => /^\d{9}$/.test(ssn);
