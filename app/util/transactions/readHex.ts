/** Parses hexadecimal digits, with or without "0x". */
export const readHex = (text = '') => BigInt(text.startsWith('0x') ? text : `0x${text}`);
