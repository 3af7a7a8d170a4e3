/*
 * Holds one share per user and key, and evaluates blinded passwords with it while limiting
 * guesses. A client opens a session with a social token, stores shares or asks for an evaluation,
 * and then proves with a signature that the password was right. An evaluation counts as a wrong
 * guess until that proof arrives, and waits grow with the count. The shared store says which key
 * is present; the node itself learns this when it evaluates, and then drops older shares.
 */
import { randomBytes } from 'node:crypto';
import {
  evaluate,
  isSignedBy,
  PublicKeySchema,
  type SessionSchema,
  signedText,
  type WaitSchema,
} from '@nembra/toprf-secure-backup';
import * as v from 'valibot';
import { RequestError } from '../../http';
import type { Answer, BackendRequest } from '../backend';
import { readInput } from '../readInput';
import { audienceOf, readSocialToken } from '../social-auth';
import type { BackupStore } from './BackupStore';
import { nameUser } from './nameUser';

const SESSION_SECONDS = 3600;
/**
 * The first four guesses bring no wait. The fifth is answered too, but starts the first one.
 */
const FREE_GUESSES = 5;
/** The wait after each further wrong guess. The last value repeats. */
const WAITS_SECONDS = [10, 30, 60, 300, 900, 3600];

const OpeningSchema = v.object({
  network: v.string(),
  id_token: v.string(),
  connection: v.string(),
  group: v.optional(v.string()),
  user_id: v.string(),
});
/**
 * A share is 32 bytes as 64 lowercase hex digits. The signature may be absent, since a user's
 * first share has no earlier key to sign for it.
 */
const ShareSchema = v.object({
  auth_pub_key: PublicKeySchema,
  share: v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/)),
  signature: v.optional(v.string()),
});

/**
 * `closedUntil` is a time in milliseconds; 0 means that no wait has been set.
 */
type Guesses = { wrong: number; closedUntil: number };

/** A node that holds a share of each user's key. It asks the store which key is the newest. */
export class KeyNode {
  /**
   * From user to public key to share. The inner map's order of insertion matters:
   * `#forgetOldShares` reads it as the order of the keys' age.
   */
  readonly #shares = new Map<string, Map<string, string>>();
  readonly #sessions = new Map<string, { user: string; expiresAt: number }>();
  readonly #guesses = new Map<string, Guesses>();
  /**
   * Ties an attempt's id to the user and the key it was made for, so that `takeProof` knows whose
   * signature to expect.
   */
  readonly #attempts = new Map<string, { user: string; authPubKey: string }>();

  constructor(
    readonly number: number,
    readonly store: BackupStore,
    readonly now: () => number,
  ) {}

  async openSession({ body }: BackendRequest): Promise<Answer> {
    const { network, id_token: token, connection, group, user_id: userId } = readInput(OpeningSchema, body);
    // The expected audience contains this node's number, so a token issued for one node doesn't
    // open a session at another.
    const identity = await readSocialToken(token, 'id', audienceOf(this.number));
    // The token's identity has to match what the request claims. A missing group matches only a
    // token without one.
    if (identity.userId !== userId || identity.connectionId !== connection || identity.group !== group) {
      throw new RequestError(403, 'The token is somebody else’s');
    }
    const user = nameUser(identity, network);
    const session = randomBytes(24).toString('hex');
    this.#sessions.set(session, { user, expiresAt: Date.now() + SESSION_SECONDS * 1000 });
    const opened: v.InferInput<typeof SessionSchema> = {
      token: session,
      expires_in: SESSION_SECONDS,
      is_new_user: !this.store.keyOf(user),
    };
    return { body: opened };
  }

  readKey(request: BackendRequest): Answer {
    return { body: this.#requireKey(this.#requireUser(request)) };
  }

  /**
   * Stores a share. After the first one, the user's present key has to sign for the next: a login alone can't replace
   * a key.
   */
  keepShare(request: BackendRequest): Answer {
    const user = this.#requireUser(request);
    const { auth_pub_key: authPubKey, share, signature = '' } = readInput(ShareSchema, request.body);
    const shares = this.#shares.get(user) ?? new Map<string, string>();
    const held = shares.get(authPubKey);
    // A repeated request for the same share succeeds without a signature, so a client can retry
    // after a lost answer.
    if (held === share) return { status: 204 };
    const present = this.store.keyOf(user)?.auth_pub_key;
    // A share for a new key needs the present key's signature. Changing the share of a key held
    // here needs that key's own. If neither exists, `signer` is undefined and no signature is
    // asked for.
    const signer = held === undefined ? present : authPubKey;
    if (signer && !isSignedBy(signer, signedText.share(this.number, authPubKey, share), signature)) {
      return { status: 409, body: { error: 'The user has another key' } };
    }
    // Setting a key again keeps its place in the map, so a changed share doesn't count as newer.
    this.#shares.set(user, shares.set(authPubKey, share));
    return { status: 204 };
  }

  evaluate(request: BackendRequest): Answer {
    const user = this.#requireUser(request);
    const { blinded } = readInput(v.object({ blinded: PublicKeySchema }), request.body);
    const key = this.#requireKey(user);
    const guesses = this.#guesses.get(user) ?? { wrong: 0, closedUntil: 0 };
    const waitMs = guesses.closedUntil - this.now();
    if (waitMs > 0) {
      // Rounded up, so that a client doesn't come back too early: 1,200 ms left gives 2 seconds.
      const refused: v.InferInput<typeof WaitSchema> = { wait_seconds: Math.ceil(waitMs / 1000) };
      return { status: 429, body: refused };
    }
    // Runs before the guess is counted, so a node without the present key's share answers 503 and
    // costs the user no guess.
    const share = this.#forgetOldShares(user, key.auth_pub_key);
    if (!share) return { status: 503, body: { error: 'This node has missed the newest key' } };

    // Each guess counts as wrong until a proof follows.
    const wrong = guesses.wrong + 1;
    // Guesses 1 to 4 give 0. Guess 5 takes index 0, 10 seconds; guess 6 takes 30; guess 10 takes
    // 3600. From guess 11 on the index is past the end, and the last value applies.
    const waitSeconds = wrong < FREE_GUESSES ? 0 : (WAITS_SECONDS[wrong - FREE_GUESSES] ?? WAITS_SECONDS.at(-1)!);
    this.#guesses.set(user, { wrong, closedUntil: this.now() + waitSeconds * 1000 });
    const attempt = randomBytes(16).toString('hex');
    // Keeps the key of this moment, so a proof is checked against the key that was evaluated even
    // if another replaces it meanwhile.
    this.#attempts.set(attempt, { user, authPubKey: key.auth_pub_key });
    return { body: { ...key, attempt, evaluated: evaluate(share, blinded) } };
  }

  /** Accepts a proof that the password was right, and resets the count of guesses. */
  takeProof(request: BackendRequest): Answer {
    const user = this.#requireUser(request);
    const { attempt, signature } = readInput(v.object({ attempt: v.string(), signature: v.string() }), request.body);
    const made = this.#attempts.get(attempt);
    // Deleted before the check, so an attempt allows one proof, right or wrong.
    this.#attempts.delete(attempt);
    const text = signedText.proof(this.number, attempt);
    // The attempt must belong to the session's user: a proof for one account can't reset the count
    // of another. An unknown attempt fails here as well.
    const isProven = made?.user === user && isSignedBy(made.authPubKey, text, signature);
    if (!isProven) throw new RequestError(403, 'This proves nothing');
    this.#guesses.delete(user);
    return { status: 204 };
  }

  /**
   * A missing header becomes an empty token, which no session has, and ends in the same 401 as an
   * expired one.
   */
  #requireUser({ headers }: BackendRequest): string {
    const session = this.#sessions.get(headers.authorization?.replace(/^Bearer /, '') ?? '');
    if (!session || session.expiresAt < Date.now()) throw new RequestError(401, 'No open session');
    return session.user;
  }

  #requireKey(user: string) {
    const key = this.store.keyOf(user);
    if (!key) throw new RequestError(404, 'The user has no key');
    return key;
  }

  // Delete shares of older keys, or an old password would still restore them. Keep newer ones: they belong to a
  // password change in progress.
  #forgetOldShares(user: string, present: string): string | undefined {
    const shares = [...(this.#shares.get(user) ?? [])];
    const place = shares.findIndex(([authPubKey]) => authPubKey === present);
    // Without a share for the present key nothing is deleted, and the caller reports that the node
    // has missed it.
    if (place === -1) return undefined;
    // With shares for keys A, B and C in this order and B present, A goes while B and C stay.
    this.#shares.set(user, new Map(shares.slice(place)));
    return shares[place]?.[1];
  }
}
