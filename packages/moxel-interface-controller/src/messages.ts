/**
 * Holds the texts of the errors that the controller and constructState throw. The 10 MB repeat
 * MAX_CONTENT_BYTES, so both must change together.
 */
export const INTERFACE_MESSAGES = {
  tooLarge: 'A Moxel UI may not be larger than 10 MB.',
  accountUnknown: (accountId: string) => `Account not found for address: ${accountId}.`,
  duplicateName: (name: string) => `Duplicate input or form name: "${name}".`,
  nestedForm: (name: string) => `A form may not stand inside another form: "${name}".`,
  notFound: (id: string) => `Interface with id '${id}' not found.`,
  noDialog: (id: string) => `No dialog shows the interface with id '${id}'.`,
} as const;
