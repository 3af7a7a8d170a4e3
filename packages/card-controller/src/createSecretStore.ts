import type { SecretStorage } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import type { CardProviderId, CardTokenSet } from './records';

/** One secret for each issuer. */
type SecretsByIssuer<Secret> = {
  get(providerId: CardProviderId): Promise<Secret | undefined>;
  /** False when the phone did not store it: it then holds until the app ends. */
  set(providerId: CardProviderId, secret: Secret): Promise<boolean>;
  remove(providerId: CardProviderId): Promise<void>;
};

export type CardTokenStore = SecretsByIssuer<CardTokenSet>;

/** Where an application for a card stands. Whoever has these ids can read what its applicant has told the issuer. */
export type CardOnboardingProgress = { onboardingId?: string; contactVerificationId?: string; country?: string };
export type CardOnboardingStore = SecretsByIssuer<CardOnboardingProgress>;

export const createCardTokenStore = (storage: SecretStorage): CardTokenStore =>
  createSecretStore(storage, 'card-session');
export const createCardOnboardingStore = (storage: SecretStorage): CardOnboardingStore =>
  createSecretStore(storage, 'card-onboarding');

function createSecretStore<Secret extends object>(storage: SecretStorage, name: string): SecretsByIssuer<Secret> {
  const keyOf = (providerId: CardProviderId) => `${name}-${providerId}`;
  const held = new Map<CardProviderId, Secret | undefined>();
  // A removal that meets a write under way must win.
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = <Result>(task: () => Promise<Result>): Promise<Result> => {
    const done = last.then(task);
    last = done.catch(() => {});
    return done;
  };

  return {
    async get(providerId) {
      if (!held.has(providerId)) {
        const text = await inTurn(() => storage.read(keyOf(providerId)));
        // Something newer may have come while it was read.
        if (!held.has(providerId)) held.set(providerId, text ? (tryParseJson(text) as Secret | undefined) : undefined);
      }
      return held.get(providerId);
    },
    async set(providerId, secret) {
      held.set(providerId, secret);
      return inTurn(() => storage.write(keyOf(providerId), JSON.stringify(secret))).then(
        () => true,
        () => false,
      );
    },
    async remove(providerId) {
      held.set(providerId, undefined);
      await inTurn(() => storage.remove(keyOf(providerId)));
    },
  };
}
