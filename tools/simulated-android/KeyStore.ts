type Options = { service?: string; storage?: string };
type Entry = { service: string; username: string; password: string; storage: string };

/** The native half of the library for Android's key store, on a phone without a lock. Its entries outlive the app. */
export class KeyStore {
  readonly #entries = new Map<string, Entry>();

  createModule(): object {
    const entries = this.#entries;
    return {
      async setGenericPasswordForOptions(options: Options, username: string, password: string) {
        const { service = '', storage = 'KeystoreAESGCM_NoAuth' } = options;
        entries.set(service, { service, username, password, storage });
        return { service, storage };
      },
      getGenericPasswordForOptions: async ({ service = '' }: Options) => entries.get(service) ?? false,
      hasGenericPasswordForOptions: async ({ service = '' }: Options) => entries.has(service),
      resetGenericPasswordForOptions: async ({ service = '' }: Options) => entries.delete(service),
      getSupportedBiometryType: async () => null,
      isPasscodeAuthAvailable: async () => false,
    };
  }
}
