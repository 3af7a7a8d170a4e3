/** The form in which state is stored now. A new install starts with it. */
export const MIGRATION_VERSION = 149;
