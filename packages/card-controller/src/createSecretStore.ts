import type { SecretStorage } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import type { CardProviderId, CardTokenSet } from './records';

/** Stores one secret for each issuer. */
type SecretsByIssuer<Secret> = {
  get(providerId: CardProviderId): Promise<Secret | undefined>;
  /** False if the phone could not store it: the secret is then kept until the app ends. */
  set(providerId: CardProviderId, secret: Secret): Promise<boolean>;
  remove(providerId: CardProviderId): Promise<void>;
};

export type CardTokenStore = SecretsByIssuer<CardTokenSet>;

/**
 * The progress of a card application. These ids give access to what the applicant has told the issuer, so they are kept
 * secret.
 */
export type CardOnboardingProgress = { onboardingId?: string; contactVerificationId?: string; country?: string };
export type CardOnboardingStore = SecretsByIssuer<CardOnboardingProgress>;

export const createCardTokenStore = (storage: SecretStorage): CardTokenStore =>
  createSecretStore(storage, 'card-session');
export const createCardOnboardingStore = (storage: SecretStorage): CardOnboardingStore =>
  createSecretStore(storage, 'card-onboarding');

function createSecretStore<Secret extends object>(storage: SecretStorage, name: string): SecretsByIssuer<Secret> {
  const keyOf = (providerId: CardProviderId) => `${name}-${providerId}`;
  const held = new Map<CardProviderId, Secret | undefined>();
  // Operations run in order, so that a removal is not undone by an earlier write.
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
        // A newer value may have been set during the read.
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
