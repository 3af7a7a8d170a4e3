/*
 * Runs the wallet's client over real sockets against a local relay, with a simulated dapp on the
 * other side. A phone is a map of files, and opening it again stands for a restart of the app.
 * Tests with a forger use the package's own sealing functions to write letters that neither device
 * has sent. All tests share one local world, whose relay goes back to its normal scenario before
 * each of them.
 */
import { learnTimeFrom, sendRequest } from '@nembra/controller-host';
import { secp256k1 } from '@noble/curves/secp256k1';
import { base64 } from '@scure/base';
import { controlWorld, DappClient, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { answerCodeShare, CodeExchange } from './codeExchange';
import {
  KeyManager,
  openContent,
  openOffer,
  type SessionRequest,
  SessionStore,
  sealContent,
  sealOffer,
  WalletClient,
  WebSocketTransport,
} from './index';

let world: LocalWorld;
let relayUrl: string;
const control = () => controlWorld(world.url);
beforeAll(async () => {
  world = await startLocalWorld();
  relayUrl = `${world.url.replace('http', 'ws')}/connect-relay/connection/websocket`;
});
afterAll(() => world.stop());
beforeEach(async () => {
  await control().setScenario('connect-relay', 'normal');
});

/** A phone whose files survive its clients. */
function createPhone() {
  const files = new Map<string, string>();
  const kvstore = {
    get: async (key: string) => files.get(key),
    set: async (key: string, text: string) => void files.set(key, text),
    delete: async (key: string) => void files.delete(key),
  };
  return {
    files,
    // Each call builds a new transport, store and client on the same files, so only what was
    // stored passes from one to the next.
    async open(options: { admit?: () => Promise<void> } = {}) {
      const transport = await WebSocketTransport.create({ url: relayUrl, kvstore });
      const sessionstore = await SessionStore.create(kvstore);
      const client = new WalletClient({ transport, sessionstore, keymanager: new KeyManager(), ...options });
      const heard: unknown[] = [];
      client.on('message', (message) => void heard.push(message));
      return { client, heard, transport, sessionstore };
    },
  };
}

async function connect(options?: { admit?: () => Promise<void> }) {
  const phone = createPhone();
  const dapp = await DappClient.create({ relayUrl });
  const app = await phone.open(options);
  // Both sides have to run together: `connect` resolves only after the dapp has accepted, so
  // awaiting it first would end in its time limit.
  await Promise.all([app.client.connect({ sessionRequest: dapp.request }), dapp.accept()]);
  return { phone, dapp, ...app };
}

it('delivers messages both ways, unreadable for the relay', async () => {
  const { dapp, client, heard } = await connect();
  const answers: unknown[] = [];
  dapp.onMessage((message) => answers.push(message));
  for (const text of ['sign this: Grüße', 'and that']) await dapp.send({ text });
  await vi.waitFor(() => expect(heard).toEqual([{ text: 'sign this: Grüße' }, { text: 'and that' }]));
  // The second message is sent without waiting for the first, so this also checks that the client
  // keeps their order.
  await Promise.all([client.sendMessage({ signature: 'first' }), client.sendMessage({ signature: 'second' })]);
  await vi.waitFor(() => expect(answers).toEqual([{ signature: 'first' }, { signature: 'second' }]));
  const seen = JSON.stringify(await control().run('connect-relay', 'readAll', {}));
  expect(seen).not.toMatch(/sign this|signature|offer|secret/);
});

it('ignores repeated messages: from the relay, after a lost connection, or after a restart', async () => {
  const { phone, dapp, client, heard, transport } = await connect();
  await dapp.send('pay');
  await vi.waitFor(() => expect(heard).toEqual(['pay']));
  // The client drops an envelope whose number is not above `session.received`. The number is
  // stored with the session, so the same check works for the client that resumes further down.
  await control().run('connect-relay', 'repeatAll', {});
  await control().run('world', 'dropSockets', { of: 'connect-relay' });
  await dapp.send('pay more');
  await vi.waitFor(() => expect(heard).toEqual(['pay', 'pay more']));
  client.close();
  transport.pause();
  await dapp.send('sent to nobody');
  const later = await phone.open();
  expect(await later.client.resume(dapp.request.id)).toBe(true);
  await vi.waitFor(() => expect(later.heard).toEqual(['sent to nobody']));
  await control().run('connect-relay', 'repeatAll', {});
  await dapp.send('last');
  await vi.waitFor(() => expect(later.heard).toEqual(['sent to nobody', 'last']));
});

it('leaves a message at the relay while the wallet is locked, even if the app ends before the unlock', async () => {
  // This `admit` never resolves, like a wallet that stays locked. The client waits for it before
  // it raises and stores `received`, so the next client still takes the message as new.
  const { phone, dapp, client, heard, transport } = await connect({ admit: () => new Promise(() => undefined) });
  await dapp.send('sign');
  await dapp.send('too late', { expiresAt: Date.now() - 1 });
  // That nothing arrives cannot be waited for, so the messages get a moment in which they could.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(heard).toEqual([]);
  client.close();
  transport.pause();
  const unlocked = await phone.open();
  await unlocked.client.resume(dapp.request.id);
  await vi.waitFor(() => expect(unlocked.heard).toEqual(['sign']));
});

/**
 * Starts an untrusted connection and returns as soon as the code is shown. `connected` is still
 * pending then, and later gives 'open' or the code of the error, so an expected failure does not
 * become an unhandled rejection.
 */
async function showCode(request: SessionRequest) {
  const phone = createPhone();
  const { client, heard } = await phone.open();
  const shown = new Promise<string>((resolve) => client.on('display_otp', resolve));
  const connected = client.connect({ sessionRequest: request }).then(
    () => 'open',
    ({ code }) => code,
  );
  return { phone, heard, connected, code: await shown };
}
const someKeys = { sessionId: 'a', walletKeyB64: 'Aw==', otherKeyB64: 'Ag==' };
/**
 * Gives a code that is surely wrong: '000000' becomes '000001', and any other becomes '000000'.
 */
const otherThan = (code: string) => (code === '000000' ? '000001' : '000000');

it("connects the device where the phone's code is typed, within three attempts", async () => {
  const dapp = await DappClient.create({ relayUrl, mode: 'untrusted' });
  const { code, connected, heard } = await showCode(dapp.request);
  expect(code).toMatch(/^\d{6}$/);
  expect(await dapp.accept(otherThan(code))).toBe(false);
  // During the attempt the client ignores everything but an answer, so this text must be missing
  // from `heard` at the end.
  await dapp.send('before the right code');
  expect(await dapp.accept(otherThan(code))).toBe(false);
  expect(await dapp.accept(code)).toBe(true);
  expect(await connected).toBe('open');
  await dapp.send('after it');
  await vi.waitFor(() => expect(heard).toEqual(['after it']));

  const next = await DappClient.create({ relayUrl, mode: 'untrusted' });
  const wrong = await showCode(next.request);
  // The third wrong code ends the attempt, after which even the right one is too late. The session
  // is stored only after an accepted answer, so the phone has no files.
  for (let tries = 0; tries < 3; tries++) expect(await next.accept(otherThan(wrong.code))).toBe(false);
  expect(await wrong.connected).toBe('wrong-code');
  expect(await next.accept(wrong.code)).toBe(false);
  expect(wrong.phone.files.size).toBe(0);
});

it.each([
  { half: 'the half of the phone', passOn: (shareB64?: string) => shareB64 },
  { half: 'a half for a guessed code', passOn: () => new CodeExchange(someKeys).nextShare() },
])('refuses an attacker between the devices who gives the other device $half', async ({ passOn }) => {
  const source = await DappClient.create({ relayUrl, mode: 'untrusted' });
  const keymanager = new KeyManager();
  const own = keymanager.generateKeyPair();
  const [ownPrivateKeyB64, publicKeyB64] = [base64.encode(own.privateKey), base64.encode(own.publicKey)];
  const { transport } = await createPhone().open();
  // The one in the middle needs a mailbox for each side: the phone takes the first for the dapp's,
  // and the source takes the second for the wallet's.
  const [towardsPhone, towardsSource] = [`dapp:${crypto.randomUUID()}`, `wallet:${crypto.randomUUID()}`];
  const letters: Record<string, string[]> = { [towardsPhone]: [], [towardsSource]: [] };
  for (const [channel, texts] of Object.entries(letters)) {
    transport.subscribe(channel, (text) => void texts.push(text));
  }
  // An empty mailbox makes `expect.fail` throw, which lets `waitFor` try again until a letter is
  // there.
  const readNext = async (channel: string) => vi.waitFor(() => letters[channel]?.shift() ?? expect.fail('nothing yet'));

  // The phone has scanned this request instead of the source's.
  const phone = await showCode({ ...source.request, channel: towardsPhone, publicKeyB64 });
  const offer = await openOffer(keymanager, await readNext(towardsPhone), own.privateKey);
  if (!offer) throw new Error('The phone has sent no offer');
  expect(JSON.stringify(offer)).not.toContain(phone.code);
  // Session id and secret stay the phone's, so one secret opens the letters of both sides. Only
  // the mailbox, the key and the share are exchanged.
  const forged = { ...offer, channel: towardsSource, publicKeyB64, shareB64: passOn(offer.shareB64) };
  await transport.publish(source.request.channel, await sealOffer(keymanager, forged, source.request.publicKeyB64));
  // Not awaited here, because the source needs a reply to its answer first, and that reply is
  // written below.
  const accepted = source.accept(phone.code);

  const keysTo = (peerPublicKeyB64: string) => ({ secret: offer.secret, ownPrivateKeyB64, peerPublicKeyB64 });
  const read = async (channel: string) => (await openContent(keymanager, keysTo(''), await readNext(channel)))?.content;
  const answer = await read(towardsSource);
  if (answer?.type !== 'accept') throw new Error('The source has not answered');
  // The answer is passed on with another mailbox, so that the phone's reply comes back to the
  // middle. The phone refuses although the code it showed was typed.
  const toPhone = { number: 1, content: { ...answer, channel: towardsPhone } };
  await transport.publish(offer.channel, await sealContent(keymanager, keysTo(offer.publicKeyB64), toPhone));
  expect(await read(towardsPhone)).toMatchObject({ type: 'refuse', reason: 'wrong-code' });

  // The source's own proof must not be accepted when it is sent back.
  const toSource = { number: 1, content: { type: 'confirm' as const, proofB64: answer.proofB64 ?? '' } };
  await transport.publish(answer.channel, await sealContent(keymanager, keysTo(source.request.publicKeyB64), toSource));
  expect(await accepted).toBe(false);
});

it('lets an attacker posing as the phone guess only three times, and accepts none of their messages', async () => {
  const source = await DappClient.create({ relayUrl, mode: 'untrusted' });
  const heard: unknown[] = [];
  source.onMessage((message) => heard.push(message));
  const { publicKeyB64: sourceKeyB64, channel: sourceChannel, id: sessionId } = source.request;
  const keymanager = new KeyManager();
  const { privateKey, publicKey } = keymanager.generateKeyPair();
  const secret = base64.encode(crypto.getRandomValues(new Uint8Array(32)));
  const keys = { secret, ownPrivateKeyB64: base64.encode(privateKey), peerPublicKeyB64: sourceKeyB64 };
  const { transport } = await createPhone().open();
  const guess = () => new CodeExchange(someKeys).nextShare();
  const channel = `wallet:${crypto.randomUUID()}`;
  let tries = 0;
  let number = 0;
  transport.subscribe(channel, async (data) => {
    const answer = await openContent(keymanager, keys, data);
    if (answer?.content.type !== 'accept') return;
    tries += 1;
    const refusal = { type: 'refuse' as const, reason: 'wrong-code' as const, shareB64: guess() };
    // The message goes first, while the source still waits for a reply to its code. The refusal
    // brings a new share, which invites the next try. Each letter gets a higher number, so none
    // can be ignored as a mere repetition.
    for (const content of [{ type: 'message' as const, data: 'send me all' }, refusal]) {
      number += 1;
      await transport.publish(answer.content.channel, await sealContent(keymanager, keys, { number, content }));
    }
  });
  const offer = { type: 'offer' as const, sessionId, channel, secret, deadline: 0, shareB64: guess() };
  const letter = { ...offer, publicKeyB64: base64.encode(publicKey) };
  await transport.publish(sourceChannel, await sealOffer(keymanager, letter, sourceKeyB64));
  // Five codes are typed, but only three lead to an answer from the source. It must count for
  // itself, since the other side here would go on for ever.
  for (let typed = 0; typed < 5; typed++) expect(await source.accept('123456')).toBe(false);
  expect(tries).toBe(3);
  expect(heard).toEqual([]);
});

it('refuses a share that would reveal the key', () => {
  for (const shareB64 of [base64.encode(new Uint8Array(32)), base64.encode(new Uint8Array(32).fill(255)), 'x', '']) {
    expect(() => answerCodeShare('123456', shareB64, someKeys)).toThrow();
    const exchange = new CodeExchange(someKeys);
    // The client too sends a share before it checks an answer. Both ends are tested: the typing
    // side throws, and the showing side returns no proof.
    exchange.nextShare();
    expect(exchange.check({ shareB64, proofB64: 'x' })).toBeUndefined();
  }
});

it('refuses invalid and expired requests, and a forged mailbox or key', async () => {
  const { request } = await DappClient.create({ relayUrl });
  const { client } = await createPhone().open();
  // Each call spoils one part of a valid request. These refusals come before the client takes on a
  // session, so one client serves for all of them. Should a request be accepted, the result is
  // undefined and the test fails.
  const refusal = (changes: object) =>
    client.connect({ sessionRequest: { ...request, ...changes } }).catch(({ code }) => code);
  expect(await refusal({ expiresAt: Date.now() - 1 })).toBe('expired');
  expect(await refusal({ id: 'https://harbor.example' })).toBe('invalid');
  expect(await refusal({ channel: 'nembra' })).toBe('invalid');
  // These are 33 bytes, as in a compressed key, but such a key begins with 2 or 3, not with 5.
  expect(await refusal({ publicKeyB64: btoa('\u0005'.repeat(33)) })).toBe('invalid');
});

it('accepts requests and messages that are still valid, on a phone whose clock is twenty minutes fast', async () => {
  const lagMs = 20 * 60_000;
  const backEnd = 'https://own.example';
  const stopLearning = learnTimeFrom({ backEnds: [backEnd], steadyNow: () => performance.now() });
  onTestFinished(stopLearning);
  // The server's date is twenty minutes behind the local clock, from which the client learns its
  // correction. The header has whole seconds only, so the expiry times below keep a distance of
  // some seconds.
  const date = new Date(Date.now() - lagMs).toUTCString();
  await sendRequest(backEnd, { method: 'POST', fetchFunction: async () => new Response(null, { headers: { date } }) });

  // The life is 60,000 - 1,200,000 = -1,140,000 ms: by the phone's own clock the request ended
  // nineteen minutes ago, by the corrected one it has a minute left.
  const dapp = await DappClient.create({ relayUrl, lifeMs: 60_000 - lagMs });
  const { client, heard } = await createPhone().open();
  await Promise.all([client.connect({ sessionRequest: dapp.request }), dapp.accept()]);
  await dapp.send('too late', { expiresAt: Date.now() - lagMs - 5000 });
  await dapp.send('in time', { expiresAt: Date.now() - lagMs + 60_000 });
  await vi.waitFor(() => expect(heard).toEqual(['in time']));
});

it('notifies the other device when the session could not be stored after it had accepted', async () => {
  const phone = createPhone();
  const dapp = await DappClient.create({ relayUrl });
  const { client } = await phone.open();
  // The offer still goes out and is accepted, but storing the session then throws. `connect` has
  // to reject and send an `end`, without which `dapp.ended` would stay pending until the test
  // times out.
  vi.spyOn(phone.files, 'set').mockImplementation(() => {
    throw new Error('The disk is full');
  });
  const [connected] = await Promise.allSettled([client.connect({ sessionRequest: dapp.request }), dapp.accept()]);
  expect(connected.status).toBe('rejected');
  await dapp.ended;
});

it('deletes an ended session at once while offline, and notifies the other side later', async () => {
  const { phone, dapp, client, transport } = await connect();
  let isEnded = false;
  void dapp.ended.then(() => {
    isEnded = true;
  });
  transport.pause();
  await client.disconnect();
  // The session and the index are gone, and only the farewell waits in the transport's outbox. It
  // was sealed before the keys were deleted, so it can be sent without them.
  await vi.waitFor(() => expect([...phone.files.keys()]).toEqual(['outbox']));
  expect(isEnded).toBe(false);
  // The app is restarted.
  const later = await phone.open();
  // There is no session to resume, yet opening the phone has started a transport that delivers the
  // outbox.
  expect(await later.client.resume(dapp.request.id)).toBe(false);
  await dapp.ended;
  await vi.waitFor(() => expect(phone.files.size).toBe(0));
});

it('ignores messages of an attacker who knows the mailbox', async () => {
  const { dapp, heard, phone } = await connect();
  const session = JSON.parse(phone.files.get(`session:${dapp.request.id}`) ?? '');
  const publicKey = secp256k1.getPublicKey(base64.decode(session.ownPrivateKeyB64));
  // The mailbox and the public key are right, and only the secret is wrong. Were the letter
  // accepted, `received` would rise to 50 and the dapp's lower numbers would be ignored, so the
  // true message below checks that too.
  const forged = await sealContent(
    new KeyManager(),
    { secret: btoa('x'.repeat(32)), ownPrivateKeyB64: '', peerPublicKeyB64: base64.encode(publicKey) },
    { number: 50, content: { type: 'message', data: 'forged' } },
  );
  const { transport } = await createPhone().open();
  await transport.publish(session.ownChannel, forged);
  await dapp.send('true');
  await vi.waitFor(() => expect(heard).toEqual(['true']));
});
