import { createProjectLogger, fetchAndRead, withTimeLimit } from '@nembra/controller-host';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import * as v from 'valibot';
import { isToprfError, ToprfError } from './errors';
import { derivePasswordKeys, open, seal, sign, toInput } from './keys';
import {
  blind,
  createKey,
  type Evaluation,
  evaluate,
  evaluateAlone,
  finalize,
  isElement,
  type KeyShare,
  shareKey,
} from './oprf';
import {
  EvaluationSchema,
  type Item,
  KeySchema,
  LinksSchema,
  SessionSchema,
  type StoreAction,
  StoredItemsSchema,
  signedText,
  WaitSchema,
} from './protocol';
import type {
  AuthKeyPair,
  KeyDeriver,
  KeyNetworkCrypto,
  KeyNetworkEndpoints,
  KeyNetworkSession,
  KeyNetworkUser,
  NodeAuthToken,
  NodeAuthTokens,
  PasswordKeys,
  SecretDataInput,
  SecretDataItem,
  Web3AuthNetwork,
} from './types';

/** The number of nodes that must answer. */
const THRESHOLD = 2;
/** Extra time for the other nodes to open their sessions too. */
const GRACE_MS = 1500;
/** Extra time for the node that could still show that a password is right although another one lies. */
const LAST_WORD_MS = 5000;
const ITEM_VERSION = 'v2';
const log = createProjectLogger('toprf-secure-backup');

export type ToprfSecureBackupOptions = {
  network: Web3AuthNetwork;
  endpoints: KeyNetworkEndpoints;
  keyDeriver: KeyDeriver;
  crypto: KeyNetworkCrypto;
  /** Returns the store's access token; called for each request. */
  fetchMetadataAccessCreds(): Promise<{ metadataAccessToken: string }>;
  /** The limit for each request. */
  timeoutMs?: number;
};

type Request = { token?: string; method?: 'GET' | 'POST'; body?: unknown };
type NodeRequest = Omit<Request, 'token'> & { session?: KeyNetworkSession };

/**
 * Stores secrets that are protected by a password. No server learns the password, and none alone can guess it. The
 * package's README describes the protocol.
 */
export class ToprfSecureBackup {
  readonly #options: ToprfSecureBackupOptions;
  /** The sessions of the last login, by node. Some may open only after `authenticate` has returned. */
  #login: { userId: string; sessions: Map<number, Promise<NodeAuthToken>> } | undefined;

  constructor(options: ToprfSecureBackupOptions) {
    this.#options = options;
  }

  /**
   * Opens sessions at the nodes with the login's tokens: one for each node, or a single one for all. `isNewUser`: no
   * password was set yet.
   */
  async authenticate({
    idTokens,
    authConnectionId,
    groupedAuthConnectionId,
    userId,
  }: KeyNetworkUser & { idTokens: string[] }): Promise<{ nodeAuthTokens: NodeAuthTokens; isNewUser: boolean }> {
    const user = { connection: authConnectionId, group: groupedAuthConnectionId, user_id: userId };
    const openings = this.#nodes.map(async (node) => {
      // A node that gets its own token cannot use it at the others.
      const body = { network: this.#options.network, id_token: idTokens[node - 1] ?? idTokens[0], ...user };
      const session = await this.#callNode(SessionSchema, node, '/sessions', { body });
      return { node, ...session, expiresAt: Date.now() + session.expires_in * 1000 };
    });
    const byNode = new Map(openings.map((opening, index) => [index + 1, opening]));
    for (const [node, opening] of byNode) opening.catch(() => byNode.delete(node));
    this.#login = { userId, sessions: byNode };
    const isNew = ({ is_new_user }: { is_new_user: boolean }) => is_new_user;
    const first = await gather(openings, GRACE_MS);
    const sessions = findAgreeing(first, isNew) ? first : await gatherAll(openings);
    return {
      nodeAuthTokens: sessions.map(({ node, token, expiresAt }) => ({ node, token, expiresAt })),
      isNewUser: findAgreeing(sessions, isNew)?.[0].is_new_user ?? false,
    };
  }

  /** Creates the keys of a new user. They are not stored before `persistLocalKey`. */
  async createLocalKey({ password }: { password: string }): Promise<PasswordKeys & { oprfKey: string }> {
    const oprfKey = createKey(this.#options.crypto.randomBytes);
    return { ...(await derivePasswordKeys(evaluateAlone(toInput(password), oprfKey), this.#options)), oprfKey };
  }

  /** Stores the user's key shares. From then on the password recovers the keys. */
  async persistLocalKey({
    oprfKey,
    authPubKey,
    ...session
  }: KeyNetworkSession & { oprfKey: string; authPubKey: string }): Promise<void> {
    await this.#storeShares(session, { oprfKey, authPubKey });
    await this.#callStore(v.unknown(), '/keys', { auth_pub_key: authPubKey });
  }

  /** The public key of the latest password. */
  async fetchAuthPubKey(session: KeyNetworkSession): Promise<{ authPubKey: string; keyIndex: number }> {
    const ask = () => this.#nodes.map((node) => this.#callNode(KeySchema, node, '/key', { method: 'GET', session }));
    // Two keys differ when they were read during a change, or when a node lies. Then the third node decides.
    const [key] = findAgreeing(await gather(ask()), nameKey) ?? findAgreeing(await gatherAll(ask()), nameKey) ?? [];
    if (!key) throw new ToprfError('The key nodes do not agree', 'unreachable');
    return { authPubKey: key.auth_pub_key, keyIndex: key.key_index };
  }

  /** Recovers the keys with the password. Throws "wrong-password" when it is not the latest one. */
  async recoverEncKey({
    password,
    ...session
  }: KeyNetworkSession & { password: string }): Promise<PasswordKeys & { keyShareIndex: number }> {
    const input = toInput(password);
    const hidden = blind(input, this.#options.crypto.randomBytes);
    const questions = this.#nodes.map(async (node) => {
      const request = { session, body: { blinded: hidden.blinded } };
      return { node, ...(await this.#callNode(EvaluationSchema, node, '/evaluate', request)) };
    });
    const tried = new Set<string>();
    const find = async (answers: Awaited<(typeof questions)[number]>[]) => {
      const agreeing = findAgreeing(answers, nameKey) ?? [];
      for (const value of listValues(input, hidden.blind, agreeing)) {
        if (tried.has(bytesToHex(value))) continue;
        tried.add(bytesToHex(value));
        const keys = await derivePasswordKeys(value, this.#options);
        const key = agreeing.find(({ auth_pub_key }) => auth_pub_key === keys.authKeyPair.pk);
        if (key) return { ...keys, keyShareIndex: key.key_index };
      }
      return undefined;
    };
    let keys = await find(await gather(questions));
    if (!keys) {
      // One of the first two answers may be wrong. A node that hangs is treated like one that is down.
      const answers = await gather(questions, LAST_WORD_MS);
      keys = await find(answers);
      if (!keys)
        throw findAgreeing(answers, nameKey)
          ? new ToprfError('The password is wrong', 'wrong-password')
          : new ToprfError('The password is being changed', 'outdated');
    }
    const { authKeyPair: owner } = keys;
    // Without this proof, the nodes count the attempt as a wrong password and delay the next ones.
    const proofs = questions.map(async (question) => {
      const { node, attempt } = await question;
      await this.#prove(attempt, { node, session, owner });
    });
    await gather(proofs).catch(() => undefined);
    return keys;
  }

  async addSecretDataItem({
    encKey,
    secretData,
    authKeyPair,
    dataType,
  }: {
    encKey: Uint8Array;
    secretData: Uint8Array;
    authKeyPair: AuthKeyPair;
    dataType?: string;
  }): Promise<void> {
    const item = await this.#sealItem({ data: secretData, dataType }, encKey);
    await this.#request(v.unknown(), 'add-item', item, authKeyPair);
  }

  async fetchAllSecretDataItems({
    decKey,
    authKeyPair,
  }: {
    decKey: Uint8Array;
    authKeyPair: AuthKeyPair;
  }): Promise<SecretDataItem[]> {
    const { items } = await this.#request(StoredItemsSchema, 'list-items', {}, authKeyPair);
    return Promise.all(
      items.map(async ({ id, data, data_type: dataType, version, created_at: createdAt }) => ({
        itemId: id,
        data: await open(this.#options.crypto, {
          key: decKey,
          data: hexToBytes(data),
          context: contextOf({ id, data_type: dataType, version }),
        }),
        dataType,
        version,
        createdAt,
      })),
    );
  }

  /**
   * Replaces the password and encrypts all secrets with its keys, in one atomic step. Throws "outdated" when
   * `newKeyShareIndex`, the latest index that the caller knows, has changed.
   */
  async changeEncKey({
    oldEncKey,
    oldPwEncKey,
    oldAuthKeyPair,
    newKeyShareIndex,
    newPassword,
    transformDataItems = (items) => items,
    ...session
  }: KeyNetworkSession & {
    oldEncKey: Uint8Array;
    oldPwEncKey: Uint8Array;
    oldAuthKeyPair: AuthKeyPair;
    newKeyShareIndex: number;
    newPassword: string;
    transformDataItems?: (items: SecretDataInput[]) => SecretDataInput[];
  }): Promise<PasswordKeys> {
    const { oprfKey, ...keys } = await this.createLocalKey({ password: newPassword });
    const { pk: authPubKey } = keys.authKeyPair;
    const items = await this.fetchAllSecretDataItems({ decKey: oldEncKey, authKeyPair: oldAuthKeyPair });
    const secrets = transformDataItems(items.map(({ data, dataType, version }) => ({ data, dataType, version })));
    // With a missing secret, the change would delete it.
    if (secrets.length !== items.length) throw new ToprfError('A secret is missing', 'refused');
    await this.#storeShares(session, { oprfKey, authPubKey, owner: oldAuthKeyPair });
    const sealed = await seal(this.#options.crypto, {
      key: keys.pwEncKey,
      data: oldPwEncKey,
      context: oldAuthKeyPair.pk,
    });
    const replacement = {
      key_index: newKeyShareIndex,
      auth_pub_key: authPubKey,
      items: await Promise.all(secrets.map((secret) => this.#sealItem(secret, keys.encKey))),
      link: { auth_pub_key: oldAuthKeyPair.pk, sealed: bytesToHex(sealed) },
    };
    await this.#request(v.unknown(), 'replace-key', replacement, oldAuthKeyPair).catch(async (error) => {
      // The change may have succeeded although its response was lost.
      const newest = await this.fetchAuthPubKey(session).catch(() => undefined);
      if (newest?.authPubKey !== authPubKey) throw error;
    });
    // Not awaited: the password has changed, whatever happens here.
    void this.#completeShares(session, { oprfKey, owner: keys.authKeyPair });
    return keys;
  }

  /** Recovers the key of an older password, which a device may still use, step by step from the latest one. */
  async recoverPwEncKey({
    targetAuthPubKey,
    curPwEncKey,
    curAuthKeyPair,
    maxPwChainLength,
  }: {
    targetAuthPubKey: string;
    curPwEncKey: Uint8Array;
    curAuthKeyPair: AuthKeyPair;
    maxPwChainLength: number;
  }): Promise<{ pwEncKey: Uint8Array }> {
    if (curAuthKeyPair.pk === targetAuthPubKey) return { pwEncKey: curPwEncKey };
    const { links } = await this.#request(LinksSchema, 'list-links', {}, curAuthKeyPair);
    let pwEncKey = curPwEncKey;
    for (const { auth_pub_key: authPubKey, sealed } of links.slice(0, maxPwChainLength)) {
      pwEncKey = await open(this.#options.crypto, { key: pwEncKey, data: hexToBytes(sealed), context: authPubKey });
      if (authPubKey === targetAuthPubKey) return { pwEncKey };
    }
    throw new ToprfError('The password was changed too often since', 'chain-too-long');
  }

  /** All nodes must store a new key: if one lacked it, the failure of another would lock the user out permanently. */
  async #storeShares(
    session: KeyNetworkSession,
    { oprfKey, authPubKey, owner }: { oprfKey: string; authPubKey: string; owner?: AuthKeyPair },
  ): Promise<void> {
    const shares = shareKey(oprfKey, this.#nodes.length);
    await Promise.all(shares.map((share) => this.#storeShare(share, { session, authPubKey, owner })));
  }

  async #storeShare(
    { node, share }: KeyShare,
    { session, authPubKey, owner }: { session: KeyNetworkSession; authPubKey: string; owner?: AuthKeyPair },
  ): Promise<void> {
    const signature = owner && sign(signedText.share(node, authPubKey, share), owner);
    const body = { auth_pub_key: authPubKey, share, signature };
    await this.#callNode(v.unknown(), node, '/shares', { session, body });
  }

  /**
   * Sends every node a request with the new key, which makes it delete the older ones, and sends the share to nodes
   * that lack it. This is not possible later.
   */
  async #completeShares(
    session: KeyNetworkSession,
    { oprfKey, owner: { sk, pk } }: { oprfKey: string; owner: AuthKeyPair },
  ): Promise<void> {
    // The caller wipes its own key at the next lock.
    const owner = { sk: sk.slice(), pk };
    const { blinded } = blind(hexToBytes(pk), this.#options.crypto.randomBytes);
    const works = shareKey(oprfKey, this.#nodes.length).map(async (share) => {
      const { node } = share;
      try {
        const request = { session, body: { blinded } };
        const answer = await this.#callNode(EvaluationSchema, node, '/evaluate', request).catch(() => undefined);
        // The password was changed again.
        if (answer && answer.auth_pub_key !== pk) return;
        if (answer) await this.#prove(answer.attempt, { node, session, owner });
        if (answer?.evaluated === evaluate(share.share, blinded)) return;
        await this.#storeShare(share, { session, authPubKey: pk, owner });
      } catch (error) {
        log(`Key node ${node} may lack the key of the new password`, error);
      }
    });
    await Promise.all(works);
    owner.sk.fill(0);
  }

  /** Proves to a node that the password of an attempt was right. */
  async #prove(
    attempt: string,
    { node, session, owner }: { node: number; session: KeyNetworkSession; owner: AuthKeyPair },
  ): Promise<void> {
    const body = { attempt, signature: sign(signedText.proof(node, attempt), owner) };
    await this.#callNode(v.unknown(), node, '/proofs', { session, body });
  }

  async #sealItem({ data, dataType, version = ITEM_VERSION }: SecretDataInput, key: Uint8Array): Promise<Item> {
    // The phone chooses the id, so that a repeated request does not store a second copy.
    const id = bytesToHex(this.#options.crypto.randomBytes(16));
    const item = { id, version, ...(dataType !== undefined && { data_type: dataType }) };
    const sealed = await seal(this.#options.crypto, { key, data, context: contextOf(item) });
    return { ...item, data: bytesToHex(sealed) };
  }

  get #nodes(): number[] {
    return this.#options.endpoints.nodes.map((_, index) => index + 1);
  }

  async #callNode<Schema extends v.GenericSchema>(
    schema: Schema,
    node: number,
    path: string,
    { session, ...request }: NodeRequest,
  ) {
    const token = session && (await this.#findToken(session, node));
    return this.#call(schema, `${this.#options.endpoints.nodes[node - 1]}${path}`, { ...request, token });
  }

  /** The node's token. If its session opened only after `authenticate` had returned, the last login has it. */
  async #findToken({ nodeAuthTokens, userId }: KeyNetworkSession, node: number): Promise<string | undefined> {
    const given = nodeAuthTokens.find((token) => token.node === node);
    if (given || this.#login?.userId !== userId) return given?.token;
    return (await this.#login.sessions.get(node))?.token;
  }

  async #callStore<Schema extends v.GenericSchema>(schema: Schema, path: string, body: unknown) {
    const { metadataAccessToken } = await this.#options.fetchMetadataAccessCreds();
    return this.#call(schema, `${this.#options.endpoints.store}${path}`, { token: metadataAccessToken, body });
  }

  #request<Schema extends v.GenericSchema>(schema: Schema, action: StoreAction, request: unknown, owner: AuthKeyPair) {
    // The exact text that is sent is signed, so that it cannot be parsed in two ways.
    const text = JSON.stringify(request);
    const signature = sign(signedText.request(action, text), owner);
    return this.#callStore(schema, `/${action}`, { auth_pub_key: owner.pk, request: text, signature });
  }

  async #call<Schema extends v.GenericSchema>(
    schema: Schema,
    url: string,
    { token, method = 'POST', body }: Request,
  ): Promise<v.InferOutput<Schema>> {
    const answer = await fetchAndRead(
      url,
      {
        method,
        headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
        ...(body !== undefined && { body: JSON.stringify(body) }),
        timeoutMs: this.#options.timeoutMs ?? 15_000,
      },
      async (response) => {
        if (!response.ok) throw await toError(response);
        return response.status === 204 ? undefined : ((await response.json()) as unknown);
      },
    ).catch((error) => {
      if (error instanceof ToprfError) throw error;
      throw new ToprfError('The key network does not answer', 'unreachable', { cause: error });
    });
    const checked = v.safeParse(schema, answer);
    if (!checked.success) throw new ToprfError('The key network gives an answer that cannot be read', 'unreachable');
    return checked.output;
  }
}

async function toError(response: Response): Promise<ToprfError> {
  const message = `The key network answered with status ${response.status}`;
  if (response.status === 401) return new ToprfError(message, 'token-expired');
  if (response.status === 409) return new ToprfError(message, 'outdated');
  if (response.status === 429) {
    const body = v.safeParse(WaitSchema, await response.json().catch(() => undefined));
    return new ToprfError(message, 'too-many-attempts', { waitSeconds: body.success ? body.output.wait_seconds : 60 });
  }
  return new ToprfError(message, response.status >= 500 ? 'unreachable' : 'refused');
}

/** Waits until enough nodes have answered, and `graceMs` longer for the others. */
async function gather<Answer>(questions: Promise<Answer>[], graceMs = 0): Promise<Answer[]> {
  const answers: Answer[] = [];
  await new Promise<void>((resolve, reject) => {
    const failures: unknown[] = [];
    for (const question of questions) {
      question.then(
        (answer) => {
          if (answers.push(answer) === THRESHOLD) resolve();
        },
        (error) => {
          if (failures.push(error) > questions.length - THRESHOLD) reject(mostTelling(failures));
        },
      );
    }
  });
  if (graceMs > 0) await withTimeLimit(Promise.allSettled(questions), graceMs, () => undefined);
  return [...answers];
}

async function gatherAll<Answer>(questions: Promise<Answer>[]): Promise<Answer[]> {
  const outcomes = await Promise.allSettled(questions);
  return outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? [outcome.value] : []));
}

const nameKey = ({ auth_pub_key: key, key_index: index }: v.InferOutput<typeof KeySchema>) => `${key}:${index}`;

/** Returns the equal answers if there are enough of them. */
function findAgreeing<Answer>(
  answers: Answer[],
  read: (answer: Answer) => string | boolean,
): [Answer, ...Answer[]] | undefined {
  const groups = answers.map((answer) => answers.filter((other) => read(other) === read(answer)));
  return groups.find((group) => group.length >= THRESHOLD) as [Answer, ...Answer[]] | undefined;
}

/**
 * The value that each pair of answers leads to. Honest nodes lead to one value, so it is found even if one node lies.
 */
function listValues(input: Uint8Array, blindingFactor: bigint, evaluations: readonly Evaluation[]): Uint8Array[] {
  const readable = evaluations.filter(({ evaluated }) => isElement(evaluated));
  const values = readable.flatMap((first, place) =>
    readable.slice(place + 1).map((second) => finalize(input, blindingFactor, [first, second])),
  );
  return [...new Map(values.map((value) => [bytesToHex(value), value])).values()];
}

/** Nodes may fail for different reasons. Returns the one that the user or the wallet can act on. */
function mostTelling(failures: readonly unknown[]): unknown {
  const find = (code: ToprfError['code']) => failures.find((failure) => isToprfError(failure, code));
  return find('too-many-attempts') ?? find('token-expired') ?? find('refused') ?? failures[0];
}

/** Binds the encrypted data to these fields, so that one secret cannot be returned in place of another. */
function contextOf({ id, data_type: dataType = '', version }: Omit<Item, 'data'>): string {
  return `${id}|${dataType}|${version}`;
}
