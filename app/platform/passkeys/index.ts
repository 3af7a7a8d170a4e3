import type { AuthenticationResponse, RegistrationResponse } from '@nembra/passkey-controller';
import { create, get, isSupported } from 'react-native-passkeys';
import type { Passkeys } from './types';

export type { Passkeys } from './types';

export const passkeys: Passkeys = {
  isSupported,
  create: ({ hints: _, ...options }) => orNothing(create(options) as Promise<(RegistrationResponse & object) | null>),
  get: ({ hints: _, ...options }) =>
    orNothing(get(options as Parameters<typeof get>[0]) as Promise<(AuthenticationResponse & object) | null>),
};

async function orNothing<Answer>(answer: Promise<Answer | null>): Promise<Answer | undefined> {
  try {
    return (await answer) ?? undefined;
  } catch (error) {
    // The library uses one error code for everything, so the message has to tell a cancelled prompt. Some passkey
    // providers then report the browser's `NotAllowedError`.
    if (/UserCancelled|NoCredentials|NotAllowedError/.test(Object(error).message)) return undefined;
    throw error;
  }
}
