/*
 * Runs passkey prompts through the browser's WebAuthn API. Binary values arrive as base64url text,
 * are decoded to bytes for the browser, and are encoded again in the answer. `create` and `get`
 * share the helpers at the end, and both give undefined if the prompt yields no credential.
 */
import type { AuthenticationOptions, RegistrationOptions } from '@nembra/passkey-controller';
import { base64urlnopad } from '@scure/base';
import type { Passkeys } from './types';

export type { Passkeys } from './types';

export const passkeys: Passkeys = {
  // Browsers bind passkeys to a host name, and do not support them for IP addresses.
  isSupported: () => 'PublicKeyCredential' in globalThis && !/^[\d.]+$|:/.test(location.hostname),

  // The challenge, the user's id and the PRF input are converted; the other options reach the
  // browser unchanged.
  async create({ challenge, user, extensions, ...options }) {
    const publicKey = {
      ...options,
      challenge: decode(challenge),
      user: { ...user, id: decode(user.id) },
      extensions: toInput(extensions),
    };
    const credential = await orNothing(navigator.credentials.create({ publicKey } as CredentialCreationOptions));
    // Undefined without a credential, despite the cast. The `credential &&` below keeps it from
    // being read then.
    const response = credential?.response as AuthenticatorAttestationResponse;
    return (
      credential && {
        id: credential.id,
        response: {
          clientDataJSON: encode(response.clientDataJSON),
          attestationObject: encode(response.attestationObject),
          transports: response.getTransports(),
        },
        clientExtensionResults: toOutput(credential),
      }
    );
  },

  // Each allowed credential's id needs decoding too. With an empty list, the browser offers the
  // passkeys it can find for the site by itself.
  async get({ challenge, allowCredentials, extensions, ...options }) {
    const publicKey = {
      ...options,
      challenge: decode(challenge),
      allowCredentials: allowCredentials.map((allowed) => ({ ...allowed, id: decode(allowed.id) })),
      extensions: toInput(extensions),
    };
    const credential = await orNothing(navigator.credentials.get({ publicKey } as CredentialRequestOptions));
    const response = credential?.response as AuthenticatorAssertionResponse;
    return (
      credential && {
        id: credential.id,
        response: {
          clientDataJSON: encode(response.clientDataJSON),
          authenticatorData: encode(response.authenticatorData),
          signature: encode(response.signature),
          userHandle: response.userHandle ? encode(response.userHandle) : undefined,
        },
        clientExtensionResults: toOutput(credential),
      }
    );
  },
};

const decode = (text: string) => base64urlnopad.decode(text);
/**
 * Uses the URL alphabet without padding: the single byte 255 becomes `_w`, not `/w==`.
 */
const encode = (bytes: ArrayBuffer) => base64urlnopad.encode(new Uint8Array(bytes));

function toInput(extensions: (RegistrationOptions | AuthenticationOptions)['extensions']) {
  // Stays undefined without a PRF request, so the browser is asked for no extension.
  return extensions?.prf && { prf: { eval: { first: decode(extensions.prf.eval.first) } } };
}

function toOutput(credential: PublicKeyCredential) {
  const { prf } = credential.getClientExtensionResults();
  const first = prf?.results?.first as ArrayBuffer | undefined;
  // An authenticator can support PRF without evaluating it during creation, so `enabled` may be
  // true while `results` is undefined.
  return { prf: { enabled: prf?.enabled, results: first && { first: encode(first) } } };
}

async function orNothing(answer: Promise<Credential | null>): Promise<PublicKeyCredential | undefined> {
  try {
    return ((await answer) as PublicKeyCredential | null) ?? undefined;
  } catch (error) {
    // Browsers report a cancelled prompt and a timeout alike with this name, so both give
    // undefined. Other errors reach the caller.
    if (error instanceof DOMException && error.name === 'NotAllowedError') return undefined;
    throw error;
  }
}
