/** The size of the page at the start of each screen test. */
export const PHONE_WINDOW = { width: 412, height: 915 };
