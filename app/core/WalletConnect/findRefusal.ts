import { EVM_SESSION_METHODS } from '@nembra/caip25';
import {
  EVM_APPROVED_METHODS,
  EVM_EVENTS,
  listProposedChains,
  listSupportedScopes,
  type SessionNeeds,
} from './namespaces';

/** The protocol's codes and words. */
export const REASONS = {
  userRejected: { code: 5000, message: 'User rejected.' },
  unsupportedChains: { code: 5100, message: 'Unsupported chains.' },
  unsupportedMethods: { code: 5101, message: 'Unsupported methods.' },
  unsupportedEvents: { code: 5102, message: 'Unsupported events.' },
  userDisconnected: { code: 6000, message: 'User disconnected.' },
} as const;
export type Reason = (typeof REASONS)[keyof typeof REASONS];

/** Why a dapp cannot be served, whatever the user would answer. */
export function findRefusal({ requiredNamespaces, optionalNamespaces }: SessionNeeds): Reason | undefined {
  const supported: string[] = listSupportedScopes();
  const required = listProposedChains(requiredNamespaces);
  const optional = listProposedChains(optionalNamespaces);
  const isServed = (chain: string) => supported.includes(chain);
  const isForOthers = required.length + optional.length > 0 && ![...required, ...optional].some(isServed);
  if (!required.every(isServed) || isForOthers) return REASONS.unsupportedChains;
  const needs = Object.values(requiredNamespaces ?? {});
  const lacks = (offered: readonly string[], wanted: string[] = []) => wanted.some((name) => !offered.includes(name));
  if (needs.some(({ methods }) => lacks([...EVM_APPROVED_METHODS, ...EVM_SESSION_METHODS], methods))) {
    return REASONS.unsupportedMethods;
  }
  return needs.some(({ events }) => lacks(EVM_EVENTS, events)) ? REASONS.unsupportedEvents : undefined;
}
