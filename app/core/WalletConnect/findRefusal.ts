import { EVM_SESSION_METHODS } from '@nembra/caip25';
import { findAdapterScope, getAdapter } from './adapters';
import {
  EVM_APPROVED_METHODS,
  listAllProposedChains,
  listProposedChains,
  listSupportedScopes,
  SESSION_EVENTS,
  type SessionNeeds,
} from './namespaces';

/** The protocol's error codes and messages. */
export const REASONS = {
  userRejected: { code: 5000, message: 'User rejected.' },
  unsupportedChains: { code: 5100, message: 'Unsupported chains.' },
  unsupportedMethods: { code: 5101, message: 'Unsupported methods.' },
  unsupportedEvents: { code: 5102, message: 'Unsupported events.' },
  userDisconnected: { code: 6000, message: 'User disconnected.' },
} as const;
export type Reason = (typeof REASONS)[keyof typeof REASONS];

// Many dapps require these because the library's examples do, and never use them. A request for such a method is refused.
const USELESS_METHODS = ['eth_sign', 'eth_signTransaction'];
const USELESS_EVENTS = ['connect', 'disconnect', 'message'];

/** Returns why a dapp cannot be served, regardless of the user's answer. */
export function findRefusal(proposal: SessionNeeds): Reason | undefined {
  const supported: string[] = listSupportedScopes();
  const proposed = listAllProposedChains(proposal);
  const isServed = (chain: string) => supported.includes(chain) || findAdapterScope(chain) !== undefined;
  const isForOthers = proposed.length > 0 && !proposed.some(isServed);
  if (!listProposedChains(proposal.requiredNamespaces).every(isServed) || isForOthers) return REASONS.unsupportedChains;
  const needs = Object.entries(proposal.requiredNamespaces ?? {});
  const lacks = (offered: readonly string[], wanted: string[] = []) => wanted.some((name) => !offered.includes(name));
  const getMethods = (key: string) =>
    getAdapter(key.split(':')[0] ?? '')?.methods ?? [
      ...EVM_APPROVED_METHODS,
      ...EVM_SESSION_METHODS,
      ...USELESS_METHODS,
    ];
  if (needs.some(([key, { methods }]) => lacks(getMethods(key), methods))) return REASONS.unsupportedMethods;
  return needs.some(([, { events }]) => lacks([...SESSION_EVENTS, ...USELESS_EVENTS], events))
    ? REASONS.unsupportedEvents
    : undefined;
}
