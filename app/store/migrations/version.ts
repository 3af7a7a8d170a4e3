/** The form in which state is stored now. A new install starts with it. */
export const version = 150;
