/** Removes secrets, addresses and URLs from texts that are logged or reported. */

export { findPhrase } from './findPhrase';
export { redactSecrets, redactText } from './redactSecrets';
export { redactAddresses, redactUrls, redactWhereabouts } from './redactWhereabouts';
export { withoutRequestDetails } from './withoutRequestDetails';
