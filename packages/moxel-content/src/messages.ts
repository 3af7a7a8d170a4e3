export const CONTENT_MESSAGES = {
  invalidUrl: (reason: string) => `Invalid URL: ${reason}`,
  unparsable: 'Unable to parse URL.',
  protocol: (protocols: readonly string[]) => `Protocol must be one of: ${protocols.join(', ')}.`,
  moxelMissing: 'The Moxel being navigated to is not installed.',
  email: (address: string) => `Unable to parse email address "${address}".`,
  emailDomain: 'The domain of an email address may not hold a port.',
  urlRefused: 'The specified URL is not allowed.',
  externalImage: 'Using external images is only permitted with the `endowment:network-access` permission.',
  accountUnknown: (accountId: string) => `Could not find account for address: ${accountId}`,
  textTooLong: 'The text in a Moxel UI may not be larger than 50 kB.',
  kindUnknown: (kind: unknown) => `Unknown component type: ${String(kind).slice(0, 40)}`,
} as const;
