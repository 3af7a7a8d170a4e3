import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
  type StateMetadata,
  withTimeLimit,
} from '@nembra/controller-host';
import type { SocialServiceActions } from './SocialService';

export type SocialControllerState = {
  /** The traders that the user follows. */
  followingProfileIds: string[];
  /** The last value that the back end has confirmed. It cannot be requested. */
  isOnLeaderboard: boolean;
};

export type SocialControllerMethods = {
  updateFollowing(): Promise<void>;
  followTrader(profileId: string): Promise<void>;
  unfollowTrader(profileId: string): Promise<void>;
  optInToLeaderboard(): Promise<void>;
  optOutOfLeaderboard(): Promise<void>;
};

export type SocialControllerActions =
  | ControllerGetStateAction<'SocialController', SocialControllerState>
  | ActionsOf<'SocialController', SocialControllerMethods>;
export type SocialControllerEvents = ControllerStateChangeEvent<'SocialController', SocialControllerState>;

export type SocialControllerMessenger = Messenger<
  'SocialController',
  | SocialControllerActions
  | Extract<
      SocialServiceActions,
      {
        type:
          | 'SocialService:fetchLeaderboard'
          | 'SocialService:follow'
          | 'SocialService:unfollow'
          | 'SocialService:fetchFollowing'
          | 'SocialService:optOutOfLeaderboard'
          | 'SocialService:optInToLeaderboard';
      }
    >,
  SocialControllerEvents
>;

export const getDefaultSocialControllerState = (): SocialControllerState => ({
  followingProfileIds: [],
  isOnLeaderboard: true,
});

// The followed traders are private, so they are left out of logs and snapshots.
const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<SocialControllerState> = { followingProfileIds: kept, isOnLeaderboard: kept };

const ASK_LIMIT_MS = 10_000;

/** The user's last choice to follow or unfollow a trader. */
type Press = {
  isFollowing: boolean;
  /** When the choice was made, in the common count of choices, answers and requests. */
  at: number;
  /** When the back end last answered it, in the same count. */
  answeredAt: number;
  /** What the back end had stored before the first unanswered choice. */
  confirmed: boolean;
  sending: Promise<void>;
  openCount: number;
};

/** Stores which traders the user follows. A choice is shown at once, and reverted if the back end refuses it. */
export class SocialController
  extends BaseController<'SocialController', SocialControllerState, SocialControllerMessenger>
  implements SocialControllerMethods
{
  #count = 0;
  #lastReadAt = 0;
  #presses = new Map<string, Press>();

  constructor({
    messenger,
    state,
  }: {
    messenger: SocialControllerMessenger;
    state?: Partial<SocialControllerState>;
  }) {
    super({
      name: 'SocialController',
      metadata,
      messenger,
      state: { ...getDefaultSocialControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, [
      'updateFollowing',
      'followTrader',
      'unfollowTrader',
      'optInToLeaderboard',
      'optOutOfLeaderboard',
    ]);
  }

  async updateFollowing(): Promise<void> {
    this.#count += 1;
    const begunAt = this.#count;
    const presses = this.#presses;
    const { following } = await this.messenger.call('SocialService:fetchFollowing');
    // The wallet was erased meanwhile, or a later request was answered first.
    if (presses !== this.#presses || begunAt < this.#lastReadAt) return;
    this.#lastReadAt = begunAt;
    const ids = new Set(following.map(({ profileId }) => profileId));
    for (const [profileId, press] of presses) {
      // A list that was requested before the choice was answered may not include it.
      if (press.openCount === 0 && press.answeredAt < begunAt) presses.delete(profileId);
      else if (press.isFollowing) ids.add(profileId);
      else ids.delete(profileId);
    }
    this.update((state) => {
      state.followingProfileIds = [...ids];
    });
  }

  followTrader(profileId: string): Promise<void> {
    return this.#press(profileId, true);
  }

  unfollowTrader(profileId: string): Promise<void> {
    return this.#press(profileId, false);
  }

  async optInToLeaderboard(): Promise<void> {
    await this.messenger.call('SocialService:optInToLeaderboard');
    this.#setOnLeaderboard(true);
  }

  async optOutOfLeaderboard(): Promise<void> {
    await this.messenger.call('SocialService:optOutOfLeaderboard');
    this.#setOnLeaderboard(false);
  }

  /** Deletes the wallet's data. Answers to running requests are ignored. */
  clearState(): void {
    this.#presses = new Map();
    this.update(() => getDefaultSocialControllerState());
  }

  async #press(profileId: string, isFollowing: boolean): Promise<void> {
    const presses = this.#presses;
    this.#count += 1;
    const at = this.#count;
    const previous = presses.get(profileId);
    const press: Press = {
      isFollowing,
      at,
      answeredAt: at,
      confirmed: previous?.openCount ? previous.confirmed : this.state.followingProfileIds.includes(profileId),
      openCount: (previous?.openCount ?? 0) + 1,
      sending: Promise.resolve(),
    };
    press.sending = (previous?.sending ?? Promise.resolve())
      .catch(() => undefined)
      .then(() => this.#send({ presses, profileId, at }));
    presses.set(profileId, press);
    this.#show(profileId, isFollowing);
    await press.sending;
  }

  async #send({ presses, profileId, at }: { presses: Map<string, Press>; profileId: string; at: number }) {
    const press = presses.get(profileId);
    // A later choice replaces this one, and is sent next.
    if (!press || presses !== this.#presses) return;
    try {
      if (press.at !== at) return;
      await this.#store(profileId, press.isFollowing);
      const latest = presses.get(profileId);
      if (latest) latest.confirmed = press.isFollowing;
    } catch (error) {
      const latest = presses.get(profileId);
      if (latest?.at === at && presses === this.#presses) {
        latest.isFollowing = latest.confirmed;
        this.#show(profileId, latest.confirmed);
      }
      throw error;
    } finally {
      const latest = presses.get(profileId);
      this.#count += 1;
      if (latest) Object.assign(latest, { openCount: latest.openCount - 1, answeredAt: this.#count });
    }
  }

  /** Rejects if the choice was not stored. After a failure the back end is asked, since only its answer may be lost. */
  async #store(profileId: string, isFollowing: boolean): Promise<void> {
    const action = isFollowing ? 'SocialService:follow' : 'SocialService:unfollow';
    try {
      await this.messenger.call(action, { targets: [profileId] });
    } catch (error) {
      const asked = this.messenger.call('SocialService:fetchFollowing').catch(() => undefined);
      // Until this ends, the screen shows the choice as stored.
      const answer = await withTimeLimit(asked, ASK_LIMIT_MS, () => undefined);
      const isStored = answer?.following.some((trader) => trader.profileId === profileId) === isFollowing;
      if (!isStored) throw error;
    }
  }

  #show(profileId: string, isFollowing: boolean): void {
    this.update((state) => {
      const others = state.followingProfileIds.filter((id) => id !== profileId);
      state.followingProfileIds = isFollowing ? [...others, profileId] : others;
    });
  }

  #setOnLeaderboard(isOnLeaderboard: boolean): void {
    this.update((state) => {
      state.isOnLeaderboard = isOnLeaderboard;
    });
  }
}
