/*
 * Runs the controller against a messenger with fixed contacts and transactions and a fake service
 * that can be switched off or made to fail. Each test builds its own controller through `setUp`,
 * so lists and caches do not leak between tests. The clock is stopped and moved by hand, which
 * makes the pauses and cache lifetimes exact. `asked` collects the bodies of the scan requests, so
 * a test can prove that nothing was sent, or only host names.
 */
import { stopClock, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import type { TransactionControllerState } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import { PhishingController, type PhishingControllerMessenger, RecommendedAction } from './index';

const clock = stopClock();

/**
 * The checked address 0xABC1239…9DEF shares "abc123" and "def" with this one, which makes 6 + 3 =
 * 9 equal digits.
 */
const FRIEND = '0xabc1230000000000000000000000000000000def';
/**
 * Only "abc" and "def" agree here, 3 + 3 = 6, which is just enough at either end.
 */
const SHOP = '0xabcd000000000000000000000000000000000def';
/**
 * "FINE" is not one of the recommended actions, so the controller must handle it like an answer
 * that is missing.
 */
const VERDICTS: Record<string, unknown> = { 'bad.example': 'BLOCK', 'odd.example': 'FINE', 'good.example': 'VERIFIED' };

function setUp() {
  const service = { isAllowed: true, isDown: false };
  const asked: string[] = [];
  const root: TestRootMessengerOf<PhishingControllerMessenger> = new TestRootMessenger();
  // The address of the failed transaction would also reach 9 equal digits. It is absent from the
  // expected matches because only confirmed payments make a recipient known.
  root.answer({
    'AddressBookController:getState': () => ({
      addressBook: {
        '0x1': { [FRIEND]: { address: FRIEND, name: 'Friend', chainId: '0x1', memo: '', isEns: false } },
      },
    }),
    'TransactionController:getState': () =>
      ({
        transactions: [
          { status: 'confirmed', txParams: { to: SHOP } },
          { status: 'failed', txParams: { to: '0xabc1233333333333333333333333333333333def' } },
        ],
      }) as unknown as TransactionControllerState,
  });
  const controller = new PhishingController({
    messenger: root.createChild('PhishingController', {
      actions: ['AddressBookController:getState', 'TransactionController:getState'],
      events: ['AddressBookController:stateChange', 'TransactionController:stateChange'],
    }),
    baseUrl: 'https://phishing.test',
    // Read at each call, so a test can change the setting after the controller was built.
    mayAskServices: () => service.isAllowed,
    fetchFunction: vi.fn(async (url, init) => {
      // Stands before the recording, so `asked` holds only scan requests that got an answer.
      if (service.isDown) return new Response('', { status: 500 });
      // The number must be dropped when the list is read. "com" stays in the list but must not
      // block every site below it.
      if (url.endsWith('/list')) return Response.json({ hosts: ['trap.example', 'com', 7] });
      asked.push(String(init?.body));
      const { ids } = JSON.parse(String(init?.body)) as { ids: string[] };
      return Response.json({ verdicts: Object.fromEntries(ids.map((id) => [id, VERDICTS[id] ?? 'NONE'])) });
    }),
  });
  return { controller, service, asked };
}

it('finds only the listed sites and their subdomains', async () => {
  const { controller, service } = setUp();
  // A failed load does not count as a fetch, so the next call asks again at once instead of
  // waiting an hour.
  service.isDown = true;
  expect(await controller.maybeUpdateState()).toBe(false);
  service.isDown = false;
  expect(await controller.maybeUpdateState()).toBe(true);
  const urls = [
    'https://trap.example',
    'https://login.TRAP.example./path?x=https://good.example',
    'https://nottrap.example',
    'https://trap.example.com',
    'wc::trap',
  ];
  // Whole labels are compared: "nottrap.example" merely ends in the same letters,
  // "trap.example.com" has another parent domain, and "wc::trap" is not a web address.
  expect(urls.filter((url) => controller.testOrigin(url))).toEqual(urls.slice(0, 2));
  // The fake service knows no verdict for this host and would answer "NONE", so the block can only
  // come from the list.
  expect((await controller.scanUrl('https://trap.example')).recommendedAction).toBe(RecommendedAction.Block);
});

it('loads the list for whoever asks first, also when no page was opened yet', async () => {
  const { controller, service } = setUp();
  // `testOrigin` answers at once from the list it has, so the first call only starts the load.
  // Advancing by 0 lets the request finish before the second call.
  const test = async () => {
    controller.testOrigin('https://trap.example');
    await clock.advance(0);
    return controller.testOrigin('https://trap.example');
  };
  service.isDown = true;
  expect(await test()).toBe(false);
  service.isDown = false;
  // A service that is down is not asked with every test.
  expect(await test()).toBe(false);
  // The pause between attempts is over after exactly a minute, so this test may start a new load.
  await clock.advance(60_000);
  expect(await test()).toBe(true);
});

it('scans a site only once and only by its host name, and does not treat a missing verdict as safe', async () => {
  const { controller, asked } = setUp();
  // The first and third URL name the same host, but the FTP one has no host name for the scan and
  // is neither sent nor marked as failed.
  const results = await controller.bulkScanUrls([
    'https://bad.example/pay?key=secret',
    'https://odd.example',
    'ftp://bad.example',
  ]);
  expect(results).toEqual({
    'https://bad.example/pay?key=secret': { hostname: 'bad.example', recommendedAction: RecommendedAction.Block },
    'https://odd.example': { hostname: 'odd.example', recommendedAction: RecommendedAction.None, hasFailed: true },
    'ftp://bad.example': { hostname: '', recommendedAction: RecommendedAction.None },
  });
  expect((await controller.scanUrl('https://bad.example')).recommendedAction).toBe(RecommendedAction.Block);
  // The later `scanUrl` added no request, because the verdict for "bad.example" came from the
  // cache.
  expect(asked).toEqual([JSON.stringify({ ids: ['bad.example', 'odd.example'] })]);

  // An hour is well past the 15 minutes for which a verdict is reused.
  await clock.advance(60 * 60 * 1000);
  await controller.scanUrl('https://bad.example');
  expect(asked).toHaveLength(2);
});

it('sends no request while outside services are switched off', async () => {
  const { controller, service, asked } = setUp();
  service.isAllowed = false;
  expect(await controller.maybeUpdateState()).toBe(false);
  // There is no `hasFailed` here, because no request was tried.
  expect(await controller.scanUrl('https://bad.example')).toEqual({
    hostname: 'bad.example',
    recommendedAction: RecommendedAction.None,
  });
  expect(asked).toEqual([]);
});

it('finds the known addresses that an address imitates, most similar first', () => {
  const { controller } = setUp();
  expect(controller.checkAddressPoisoning('0xABC1239999999999999999999999999999999DEF')).toEqual([
    { address: FRIEND, equalDigits: 9 },
    { address: SHOP, equalDigits: 6 },
  ]);
  // An address that is itself known imitates nobody, even though it resembles the shop's.
  expect(controller.checkAddressPoisoning(FRIEND)).toEqual([]);
  // Three equal digits at the start do not suffice when the end differs.
  expect(controller.checkAddressPoisoning('0xabc9999999999999999999999999999999999999')).toEqual([]);
});
