/**
 * `atob` returns one letter per byte, so the letter codes are the bytes: "iVBO" becomes 137, 80,
 * 78.
 */
export const decodeBase64 = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
