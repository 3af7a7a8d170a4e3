import type { SecretStorage } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';

/** The access token of each rewards subscription. They are kept in secure storage only. */
export type SubscriptionTokens = {
  getSubscriptionToken(subscriptionId: string): Promise<{ success: boolean; token?: string }>;
  storeSubscriptionToken(subscriptionId: string, token: string): Promise<void>;
  removeSubscriptionToken(subscriptionId: string): Promise<void>;
  resetAllSubscriptionTokens(): Promise<void>;
};

const KEY = 'rewards-subscription-tokens';

/** All tokens are in one entry, so that a reset removes them all, even those that the state no longer lists. */
export function createSubscriptionTokens(storage: SecretStorage): SubscriptionTokens {
  let held: Map<string, string> | undefined;
  let last: Promise<unknown> = Promise.resolve();
  // Operations run in order, so that a removal is not undone by an earlier write.
  const inTurn = <Result>(task: () => Promise<Result>): Promise<Result> => {
    const done = last.then(task);
    last = done.catch(() => {});
    return done;
  };
  const load = async () => {
    // If the tokens cannot be read, signing in creates new ones.
    const text = held ? undefined : await storage.read(KEY).catch(() => undefined);
    held ??= new Map(Object.entries(readTokens(text)));
    return held;
  };
  const change = (apply: (tokens: Map<string, string>) => void) =>
    inTurn(async () => {
      const tokens = await load();
      apply(tokens);
      await storage.write(KEY, JSON.stringify(Object.fromEntries(tokens)));
    });

  return {
    async getSubscriptionToken(subscriptionId) {
      return { success: true, token: (held ?? (await inTurn(load))).get(subscriptionId) };
    },
    storeSubscriptionToken: (subscriptionId, token) =>
      // If the phone cannot store the token, it is kept until the app ends; the next start signs in again.
      change((tokens) => tokens.set(subscriptionId, token)).catch(() => {}),
    removeSubscriptionToken: (subscriptionId) => change((tokens) => tokens.delete(subscriptionId)),
    resetAllSubscriptionTokens: () =>
      inTurn(async () => {
        held = new Map();
        await storage.remove(KEY);
      }),
  };
}

function readTokens(text: string | undefined): Record<string, string> {
  const parsed = text ? tryParseJson(text) : undefined;
  const entries = parsed && typeof parsed === 'object' ? Object.entries(parsed) : [];
  return Object.fromEntries(entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string'));
}
