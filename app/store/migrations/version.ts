/** The present version of the stored state. New installs start with it. */
export const version = 150;
