import type { BridgeQuote } from '@nembra/bridge-controller';
import { controlWorld } from 'local-world/control';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { setSourceAmount, setSourceToken } from '~/actions/bridge';
import { buildSettings } from '~/platform/build-settings';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getNativeSourceToken } from '~/util/swaps';
import { BridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import type { BridgeQuoteData } from '../quote/useBridgeQuoteData';
import { useValidatedQuote } from '../quote/useValidatedQuote';
import { SwapsBannersSelectorsIDs as IDs } from '../testIds';
import { MissingQuotePriceDataBanner } from './quoteBanners';
import { SwapsBanners } from './SwapsBanners';
import { BlockaidErrorBanner } from './securityBanners';

const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
const control = controlWorld(worldUrl);

const activeQuote = {
  chainId: SOLANA,
  trade: 'AQIDBA==',
  quote: { requestId: '1', priceData: { priceImpact: {} } },
} as unknown as BridgeQuote;

function Notes() {
  const blockaidError = useValidatedQuote(activeQuote);
  return (
    <BridgeQuoteDataContext value={{ activeQuote, blockaidError } as BridgeQuoteData}>
      <SwapsBanners latestSourceAtomicBalance={1n} location={undefined} onAdjustSourceAmount={() => undefined}>
        <BlockaidErrorBanner />
        <MissingQuotePriceDataBanner />
      </SwapsBanners>
    </BridgeQuoteDataContext>
  );
}

it.each([
  { build: 'without VORN', isVorn: false, scans: 1 },
  { build: 'with VORN', isVorn: true, scans: 0 },
])('in a build $build, a trade on Solana is scanned $scans times', async ({ isVorn, scans }) => {
  const { vornUrl } = buildSettings;
  onTestFinished(async () => {
    Object.assign(buildSettings, { vornUrl });
    await control.setScenario('security-alerts', 'normal');
  });
  if (!isVorn) Object.assign(buildSettings, { vornUrl: '' });
  await control.setScenario('security-alerts', 'malicious');
  const countScans = async () =>
    (await control.readRequests('security-alerts')).filter(({ path }) => path?.endsWith('/solana/message/scan')).length;
  const before = await countScans();
  const { store } = await renderFeature({ home: Notes });
  store.dispatch(setSourceToken(getNativeSourceToken(SOLANA)));
  store.dispatch(setSourceAmount('1'));
  if (isVorn) {
    await expect.element(page.getByTestId(IDs.CONTAINER)).toBeInTheDocument();
    expect(page.getByTestId(IDs.CONTAINER).element().textContent).toBe('');
  } else {
    await expect.element(page.getByTestId(IDs.BLOCKAID_ERROR)).toHaveTextContent('would empty your account');
    await expect.element(page.getByTestId(IDs.MISSING_QUOTE_PRICE)).toBeVisible();
  }
  expect((await countScans()) - before).toBe(scans);
});
