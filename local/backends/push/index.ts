import * as v from 'valibot';
import { RequestError } from '../../http';
import { createAuthenticatedUserStorage } from '../authenticated-user-storage';
import { requireProfile } from '../authentication';
import { type Backend, type BackendRequest, command, type Socket, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

const TokenSchema = v.pipe(v.string(), v.minLength(8), v.maxLength(500));
const AddressesSchema = v.optional(v.pipe(v.array(v.string()), v.maxLength(1000)), []);
const RegistrationSchema = v.object({
  registration_token: v.object({
    token: TokenSchema,
    platform: v.string(),
    locale: v.string(),
    os: v.optional(v.string()),
    appVersion: v.optional(v.string()),
  }),
  /** The phone's former token; its links move to the new one. */
  replaces: v.optional(TokenSchema),
  addresses: AddressesSchema,
});
const RemovalSchema = v.object({ registration_token: v.object({ token: TokenSchema }), addresses: AddressesSchema });

type Registration = { profile: string; locale: string; addresses: Set<string> };
export type Push = { title: string; message: string; data: Record<string, string> };
const MOST_WAITING = 50;

/**
 * The product's push service and the phone system's in one: it keeps the linked accounts of each phone token. Phones
 * connect to /line; messages for a disconnected phone wait.
 */
export function createPush(world: Surroundings) {
  const storage = world.use(createAuthenticatedUserStorage);
  const registrations = new Map<string, Registration>();
  const lines = new Map<string, Socket>();
  const waiting = new Map<string, object[]>();
  const sent: (Push & { token: string })[] = [];

  function deliver(token: string, push: Push): void {
    sent.push({ token, ...push });
    // The notification channel, which the user can switch off in the phone's settings.
    const channelId = 'DEFAULT_NOTIFICATION_CHANNEL_ID';
    const message = { channelId, ...push.data, title: push.title, message: push.message };
    const line = lines.get(token);
    if (line) line.send(message);
    else waiting.set(token, [...(waiting.get(token) ?? []), message].slice(-MOST_WAITING));
  }

  return {
    scenarios: {
      normal: endpoints({
        'POST /api/v2/token': async (request) => {
          const profile = await requireProfile(request);
          const { registration_token: phone, replaces, addresses } = readInput(RegistrationSchema, request.body);
          // A phone has one wallet: a new registration replaces the former profile.
          const known = registrations.get(replaces ?? phone.token);
          const links = known?.profile === profile ? [...known.addresses, ...addresses] : addresses;
          if (replaces) registrations.delete(replaces);
          registrations.set(phone.token, {
            profile,
            locale: phone.locale,
            addresses: new Set(links.map((address) => address.toLowerCase())),
          });
          return { status: 204 };
        },
        'DELETE /api/v2/token': async (request) => {
          await requireProfile(request);
          const { registration_token: phone, addresses } = readInput(RemovalSchema, request.body);
          const known = registrations.get(phone.token);
          if (addresses.length === 0) registrations.delete(phone.token);
          for (const address of addresses) known?.addresses.delete(address.toLowerCase());
          return { status: 204 };
        },
      }),
      empty: () => ({ status: 204 }),
      wrong: () => ({ status: 500, body: 'No' }),
    },
    onSocket(socket: Socket, { path, query }: BackendRequest) {
      const { token = '' } = query;
      if (path !== '/line' || !v.is(TokenSchema, token)) throw new RequestError(404, 'Phones listen at /line');
      lines.set(token, socket);
      socket.onClose(() => lines.get(token) === socket && lines.delete(token));
      for (const message of waiting.get(token) ?? []) socket.send(message);
      waiting.delete(token);
    },
    /**
     * Sends a push to a profile's phones, if the user wants this kind. With `address`, only phones linked to it get
     * the push.
     */
    notify({
      profile,
      section,
      address,
      ...push
    }: Push & { profile: string; section: string; address?: string }): void {
      if (!storage.wantsPush(profile, section)) return;
      for (const [token, registration] of registrations) {
        const isLinked = !address || registration.addresses.has(address.toLowerCase());
        if (registration.profile === profile && isLinked) deliver(token, push);
      }
    },
    commands: {
      /** All registered phones with their linked accounts. */
      readRegistrations: command({
        input: v.object({}),
        run: () =>
          [...registrations].map(([token, { addresses, ...rest }]) => ({ token, ...rest, addresses: [...addresses] })),
      }),
      readSent: command({ input: v.object({}), run: () => sent }),
      /** Sends a push to every phone, regardless of preferences, as an attacker with access to the service could. */
      send: command({
        input: v.object({
          title: v.string(),
          message: v.string(),
          data: v.optional(v.record(v.string(), v.string()), {}),
        }),
        run: (push) => {
          for (const token of registrations.keys()) deliver(token, push);
        },
        button: { label: 'Push to every phone', example: { title: 'Hello', message: 'A push from the local world' } },
      }),
    },
  } satisfies Backend;
}
