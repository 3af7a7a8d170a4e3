/** The calling codes of countries whose international numbers keep the zero that people at home begin with. */
const KEEPS_ZERO = ['39', '378', '225', '226', '229', '242', '992'];

/** Removes the zero before a local number, as in "0171", which is left out after a calling code. */
export const dropTrunkZero = (localDigits: string, callingCode: string): string =>
  // Hungary dials 06 where others dial 0.
  KEEPS_ZERO.includes(callingCode) ? localDigits : localDigits.replace(callingCode === '36' ? /^06?/ : /^0/, '');
