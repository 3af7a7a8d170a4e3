import { BrokenCircuitError, ConnectionLostError } from '@nembra/controller-host';
import { useQuery } from '@tanstack/react-query';
import { controlWorld } from 'local-world/control';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { renderScreen } from '~/test/renderScreen';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import {
  parseUserFacingError,
  RampsBootstrap,
  rampsQueries,
  useRampsPaymentMethods,
  useRampsProviders,
  useRampsTokens,
  useRampsUserRegion,
} from './index';

const control = controlWorld(worldUrl);
const LUSD = 'eip155:1/erc20:0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259';
let wallet: StartedWallet;

beforeEach(async () => {
  wallet = await startWallet();
});
afterEach(async () => {
  await control.setScenario('on-ramp', 'normal');
  await wallet.stop();
});

function Offer() {
  const { userRegion, setUserRegion } = useRampsUserRegion();
  const { tokens } = useRampsTokens();
  const { providers, selectedProvider, setSelectedProvider } = useRampsProviders();
  const { paymentMethods } = useRampsPaymentMethods();
  const { data: quotes } = useQuery({
    ...rampsQueries.quotes.options({
      assetId: LUSD,
      amount: 100,
      walletAddress: `0x${'12'.repeat(20)}`,
      providers: ['/providers/paylane'],
      paymentMethods: ['/payments/debit-credit-card'],
    }),
    enabled: userRegion !== null,
  });
  return (
    <>
      <RampsBootstrap />
      <Text>{`${userRegion?.country.currency}: ${providers.length} providers, ${tokens?.allTokens.length} tokens`}</Text>
      <Text>{`${selectedProvider?.name} takes ${paymentMethods.length} ways`}</Text>
      <Text>{`Gives ${quotes?.success[0]?.quote.amountOut}`}</Text>
      <Text onPress={() => setSelectedProvider('/providers/tollgate')}>Tollgate</Text>
      <Text onPress={() => setSelectedProvider('/providers/paylane')}>Paylane</Text>
      <Text onPress={() => setUserRegion('de')}>Germany</Text>
      <Text onPress={() => setUserRegion('us-ny')}>New York</Text>
    </>
  );
}

it('keeps the offers of the user’s region, also after leaving and returning', async () => {
  const screen = await renderScreen(Offer, { store: wallet.store });
  const shows = (text: string | RegExp) => expect.element(screen.getByText(text)).toBeVisible();
  await shows(/usd: 4 providers, \d+ tokens/);
  await shows('Transak takes 2 ways');
  await shows('Gives 97.5');
  await screen.getByText('Tollgate', { exact: true }).click();
  await shows('Tollgate takes 1 ways');
  await screen.getByText('Paylane', { exact: true }).click();
  await shows('Paylane takes 2 ways');
  await screen.getByText('Tollgate', { exact: true }).click();
  await shows('Tollgate takes 1 ways');
  await screen.getByText('Germany').click();
  await shows(/eur: 4 providers, \d+ tokens/);
  await shows('Transak takes 2 ways');
  await shows('Gives 108.388888');
  await screen.getByText('New York').click();
  await shows(/usd: 4 providers, \d+ tokens/);
  await shows('Gives 97.5');
});

it('loads the payment methods of a token that is chosen while those of the provider are still loading', async () => {
  const send = globalThis.fetch;
  let answerAll = () => {};
  const isTime = new Promise<void>((resolve) => {
    answerAll = resolve;
  });
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await send(...request);
    if (new URL(answer.url).pathname.endsWith('/payments')) await isTime;
    return answer;
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await renderScreen(RampsBootstrap, { store: wallet.store });
  const { RampsController } = Engine.context;
  await expect.poll(() => Object.keys(RampsController.state.requests).join()).toMatch(/getPaymentMethods:.*transak/);
  await expect.poll(() => RampsController.state.tokens.data).not.toBeNull();
  RampsController.setSelectedToken(RampsController.state.tokens.data!.allTokens[0]!.assetId);
  EngineService.flushState();
  await new Promise((resolve) => setTimeout(resolve, 500));
  answerAll();
  await expect.poll(() => RampsController.state.paymentMethods.data.length).toBeGreaterThan(0);
});

it('loads the providers once the services answer again', async () => {
  await control.setScenario('on-ramp', 'down');
  const { RampsController } = Engine.context;
  await RampsController.init({ forceRefresh: true }).catch(() => undefined);
  await control.setScenario('on-ramp', 'normal');
  await renderScreen(RampsBootstrap, { store: wallet.store });
  await expect.poll(() => RampsController.state.providers.data.length).toBeGreaterThan(0);
});

function TokensError() {
  return (
    <>
      <RampsBootstrap />
      <Text>{useRampsTokens().error}</Text>
    </>
  );
}

it('says why there are no tokens, while the services do not answer', async () => {
  const { RampsController } = Engine.context;
  await RampsController.init();
  await control.setScenario('on-ramp', 'down');
  await RampsController.init({ forceRefresh: true }).catch(() => undefined);
  const screen = await renderScreen(TokensError, { store: wallet.store });
  await expect.element(screen.getByText(/^No connection|is not available for a moment/)).toBeVisible();
});

it.each([
  { error: { errorKey: 'CIRCUIT_BREAKER_OPEN', error: 'x' }, text: /not available for a moment/ },
  { error: new BrokenCircuitError(), text: /not available for a moment/ },
  { error: new Error(`Refused: {"error":{"message":" Too young "}}`), text: 'Too young' },
  { error: new Error("Fetching 'https://a.example' failed with status '500'"), text: 'fallback' },
  { error: new ConnectionLostError('Network request failed: ramps.test'), text: /^No connection/ },
  { error: {}, text: 'fallback' },
  { error: 'No country', text: 'No country' },
])('shows the user "$text"', ({ error, text }) => {
  expect(parseUserFacingError(error, 'fallback')).toMatch(text);
});
