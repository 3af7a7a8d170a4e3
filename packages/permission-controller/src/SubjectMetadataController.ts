/*
 * Keeps one metadata entry per origin in the controller state, and bounds how many origins without
 * permissions stay there. Adding an entry moves its origin to the young end of an in-memory set;
 * when the set exceeds the limit, the oldest origins leave it, and those without permissions also
 * leave the state. Whether an origin has permissions is asked through the messenger, so the
 * messenger must allow that action.
 */
import { BaseController } from '@nembra/controller-host';
import type {
  SubjectMetadata,
  SubjectMetadataControllerMessenger,
  SubjectMetadataControllerMethods,
  SubjectMetadataControllerState,
} from './types';

const metadata = {
  subjectMetadata: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export type SubjectMetadataControllerOptions = {
  messenger: SubjectMetadataControllerMessenger;
  state?: Partial<SubjectMetadataControllerState>;
  /** How many origins without permissions are remembered. */
  subjectCacheLimit: number;
};

/** Remembers the names and icons of the sites and Moxels that ask for permissions. */
export class SubjectMetadataController
  extends BaseController<
    'SubjectMetadataController',
    SubjectMetadataControllerState,
    SubjectMetadataControllerMessenger
  >
  implements SubjectMetadataControllerMethods
{
  readonly #subjectCacheLimit: number;
  /** Origins that may have no permissions, the oldest first. Filled from the state when a new origin arrives. */
  #passers: Set<string> | undefined;

  constructor({ messenger, state, subjectCacheLimit }: SubjectMetadataControllerOptions) {
    // A given state replaces the empty default, so entries from an earlier session are kept.
    super({ name: 'SubjectMetadataController', metadata, messenger, state: { subjectMetadata: {}, ...state } });
    this.#subjectCacheLimit = subjectCacheLimit;
    messenger.registerMethodActionHandlers(this, [
      'getSubjectMetadata',
      'addSubjectMetadata',
      'trimMetadataState',
      'clearState',
    ]);
  }

  getSubjectMetadata(origin: string): SubjectMetadata | undefined {
    const { subjectMetadata } = this.state;
    // The own-property check keeps an origin such as "constructor" from returning something
    // inherited from the object prototype.
    return Object.hasOwn(subjectMetadata, origin) ? subjectMetadata[origin] : undefined;
  }

  addSubjectMetadata(details: Partial<SubjectMetadata> & { origin: string }): void {
    const { origin } = details;
    // Later spreads win, so given details override the nulls. The entry replaces an older one
    // completely; fields are not merged with it.
    const entry: SubjectMetadata = { subjectType: null, name: null, iconUrl: null, extensionId: null, ...details };
    const passers = this.#passers ?? new Set(Object.keys(this.state.subjectMetadata));
    this.#passers = passers;
    // A Set keeps the position of a value that is added again, so the origin must be deleted first
    // to become the youngest.
    passers.delete(origin);
    passers.add(origin);
    const forgotten = this.#takeSurplus(passers);
    this.update((state) => {
      for (const passer of forgotten) delete state.subjectMetadata[passer];
      state.subjectMetadata[origin] = entry;
    });
  }

  trimMetadataState(): void {
    this.update((state) => {
      for (const origin of Object.keys(state.subjectMetadata)) {
        if (!this.#holdsPermissions(origin)) delete state.subjectMetadata[origin];
      }
    });
  }

  clearState(): void {
    // The next added origin then builds the set from the emptied state instead of counting
    // forgotten origins.
    this.#passers = undefined;
    this.update(() => ({ subjectMetadata: {} }));
  }

  #takeSurplus(passers: Set<string>): string[] {
    const forgotten: string[] = [];
    for (const origin of passers) {
      if (passers.size <= this.#subjectCacheLimit) break;
      passers.delete(origin);
      // An origin with permissions leaves the set too, but its metadata stays, so it no longer
      // counts towards the limit.
      if (!this.#holdsPermissions(origin)) forgotten.push(origin);
    }
    return forgotten;
  }

  #holdsPermissions(origin: string): boolean {
    return this.messenger.call('PermissionController:hasPermissions', origin);
  }
}
