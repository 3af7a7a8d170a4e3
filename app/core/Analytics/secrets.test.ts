import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { fastStorage } from '~/platform/fast-storage';
import { clearPhone } from '~/test/clearPhone';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { captureException } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage } from '~/util/storage';
import { endTrace, trace } from '~/util/trace';
import { segmentPersistor } from './delivery/segmentPersistor';

const settings = vi.hoisted(() => ({
  analyticsUrl: 'https://events.test',
  analyticsKey: '',
  errorReportsUrl: 'https://errors.test',
  errorReportsKey: 'a key',
}));
vi.mock('~/platform/build-settings', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  reportSettings: settings,
}));

const PHRASE = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
const PASSWORD = 'Tr0ub4dor&3';
const PRIVATE_KEY = '0x4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';
const SESSION_TOKEN = 'rt_9fX2kLq7Zw0';
const TYPED_DATA = JSON.stringify({ primaryType: 'Permit', message: { spender: '0xdead', value: 'all of it' } });
const REQUEST = { method: 'eth_signTypedData_v4', params: ['0xabc', TYPED_DATA] };

const SECRETS = [PASSWORD, PRIVATE_KEY.slice(2), SESSION_TOKEN, 'Permit', 'all of it', 'sausage', 'yellow'];

let wallet: StartedWallet;
let sent: string[];
let logged: string[];

beforeEach(async () => {
  sent = [];
  logged = [];
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    if (/(events|errors)\.test/.test(url)) sent.push(`${url} ${init?.body}`);
    return new Response('{}');
  });
  for (const level of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...values) => void logged.push(values.map(toText).join(' ')));
  }
  await clearPhone();
});
afterEach(async () => {
  await analytics.optOut();
  await wallet.stop();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  { collector: 'the collection service', analyticsKey: 'a key' },
  { collector: 'the collector of a local run', analyticsKey: '' },
])(
  'sends no wallet data, whatever the code passes to errors, steps, the log and $collector',
  async ({ analyticsKey }) => {
    settings.analyticsKey = analyticsKey;
    wallet = await startWallet();
    const { KeyringController } = Engine.context;
    await KeyringController.createNewVaultAndRestore(PASSWORD, mnemonicPhraseToBytes(PHRASE));
    await analytics.optIn();

    const everything = {
      password: PASSWORD,
      seedPhrase: PHRASE,
      words: PHRASE.split(' '),
      wordNumbers: mnemonicPhraseToBytes(PHRASE),
      privateKey: PRIVATE_KEY,
      key: PRIVATE_KEY,
      refreshToken: SESSION_TOKEN,
      headers: { Authorization: `Bearer ${SESSION_TOKEN}` },
      request: REQUEST,
      keyring: await KeyringController.withKeyring({ type: 'HD Key Tree' }, ({ keyring }) => keyring.serialize()),
      state: wallet.store.getState(),
    };
    const errors = [
      `Invalid phrase: ${PHRASE}`,
      `${PRIVATE_KEY} is no private key`,
      `The password is ${PASSWORD}`,
      `Authorization: Bearer ${SESSION_TOKEN}`,
      `Refused: ${JSON.stringify(REQUEST)}`,
    ].map((message) => Object.assign(new Error(message), everything, { cause: everything }));

    // Each error is reported twice, or the service's client would wait for a fuller batch.
    for (const error of [...errors, ...errors]) {
      AppLogger.log(error.message, everything);
      AppLogger.error(error, {
        message: error.message,
        extras: everything,
        context: { name: 'all', data: everything },
      });
      captureException(error, { extra: everything });
      trace({ name: 'A step', tags: { note: error.message }, data: everything });
      endTrace({ name: 'A step', data: { ...everything, error } });
      const event = AnalyticsEventBuilder.createEventBuilder('An event').addProperties({ note: error.message });
      analytics.trackEvent(
        event
          .addProperties(everything as never)
          .addSensitiveProperties(everything as never)
          .build(),
      );
      analytics.identify({ note: error.message, ...everything } as never);
    }
    await vi.waitFor(() => expect(sent.filter((text) => text.includes('An event')).length).toBeGreaterThan(0));

    expect(sent.filter((text) => text.startsWith('https://errors.test')).length).toBeGreaterThan(10);
    const out = [...sent, ...logged, ...fastStorage.keys().map((key) => fastStorage.get(key) ?? '')];
    expect(out.filter((text) => text.includes('A step')).length).toBeGreaterThan(0);
    for (const secret of SECRETS) {
      expect(out.filter((text) => text.toLowerCase().includes(secret.toLowerCase()))).toEqual([]);
    }
  },
);

it('reports neither an address nor a link with a failure', async () => {
  const whereabouts = [
    '0x58A57ed9d8d624cBD12e2C467D34787555bB1b25',
    'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq',
    'TLa2f6VPqDgRE67v1736s7bJ8Ray5wYjU7',
    'https://node.test/v3/mykey',
  ];
  const text = `No answer for ${whereabouts.join(' or ')}`;
  settings.analyticsKey = '';
  wallet = await startWallet();
  await analytics.optIn();
  AppLogger.log(text, { byAccount: { [text]: 1 } });
  AppLogger.error(new Error(text), { message: text, tags: { text }, context: { name: 'more', data: { text } } });
  trace({ name: 'A step', data: { text } }, () => undefined);
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder('An event').addProperties({ error_message: text }).build(),
  );

  expect(sent.filter((request) => request.includes('No answer for [address]'))).toHaveLength(3);
  expect(whereabouts.filter((secret) => sent.join().includes(secret))).toEqual([]);
});

it('stops collecting even if the refusal cannot be stored', async () => {
  wallet = await startWallet();
  await analytics.optIn();
  vi.spyOn(KeyValueStorage, 'setItem').mockRejectedValueOnce(new Error('out of space'));
  await expect(analytics.optOut()).rejects.toThrow('out of space');
  sent = [];
  AppLogger.error(new Error('a failure'));
  analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder('An event').build());
  expect(sent).toEqual([]);
});

it('drops the events that an earlier run has left, once the user has refused consent', async () => {
  settings.analyticsKey = 'a key';
  await analytics.optOut();
  await segmentPersistor.set('a key-pendingEvents', [{ type: 'track', event: 'An old event' }]);
  wallet = await startWallet();
  await vi.waitFor(async () => expect(await segmentPersistor.get('a key-pendingEvents')).toEqual([]));
  expect(sent).toEqual([]);
});

it('sends nothing without the consent of the user', async () => {
  wallet = await startWallet();
  await analytics.optOut();
  AppLogger.error(new Error('a failure'));
  trace({ name: 'A step' }, () => undefined);
  analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder('An event').build());
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(sent).toEqual([]);
});

it('sends nothing in a build without keys', async () => {
  Object.assign(settings, { analyticsUrl: '', analyticsKey: '', errorReportsKey: '' });
  wallet = await startWallet();
  await analytics.optIn();
  AppLogger.error(new Error('a failure'));
  trace({ name: 'A step' }, () => undefined);
  analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder('An event').build());
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(sent).toEqual([]);
});

function toText(value: unknown): string {
  return value instanceof Error ? `${value.stack}` : (JSON.stringify(value) ?? '');
}
