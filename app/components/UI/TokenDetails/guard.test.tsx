/*
 * Runs the token screens in a browser against a local world whose services can be made slow or
 * failing, and checks when a press on Buy gets through. The Buy handler is a mock put into the
 * feature's button table, so its call count shows whether a press was held back. Tests open a
 * token by navigation, then read the security entry and the sheet or dialog. Scenarios are set
 * outside the rendered feature, so they are put back to normal after each test.
 */
import { judgedTokens, tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { TokenSecuritySelectorsIDs as security } from '~/components/UI/TokenSecurity';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type Feature, renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { TOKEN_DETAILS_SCREENS, TOKEN_DETAILS_SHEETS } from './routes';
import type { TokenButton } from './tables';
import { TokenOverviewSelectorsIDs as ids } from './testIds';

const control = controlWorld(worldUrl);
const buy = vi.fn();
/**
 * Written as a hook because the table entry is a function that returns the hook for the button.
 */
const useBuyButton = (): TokenButton => ({ label: 'Buy', iconName: 'Add', onPress: buy, isTrade: true });
const buyButton = page.getByTestId(`${ids.ACTION_BUTTON}buy`);
const entry = page.getByTestId(security.ENTRY);
const sheet = page.getByTestId(security.SHEET);

const paramsOf = ({ address, symbol }: { address: string; symbol: string }) => ({ chainId: '0x1', address, symbol });
const open = (token: { address: string; symbol: string }) =>
  NavigationHolder.navigation?.navigate('AssetStackFlow', paramsOf(token));

const FEATURE: Feature = {
  screens: TOKEN_DETAILS_SCREENS,
  sheets: TOKEN_DETAILS_SHEETS,
  tables: { tokenPage: () => ({ buttons: { buy: () => useBuyButton } }) },
};

// The mock is shared by the tests, so calls from one would count in the next.
beforeEach(() => buy.mockClear());

afterEach(async () => {
  await control.setScenario('tokens', 'normal');
  await control.setScenario('geolocation', 'normal');
});

it('lets the user buy a dangerous token only after a warning', async () => {
  await renderFeature(FEATURE);
  open(judgedTokens.trap);
  await expect.element(entry).toHaveTextContent('Dangerous');
  await buyButton.click();
  await expect.element(sheet).toHaveTextContent("Can't be sold again");
  // Closing the sheet must drop the purchase. The count is read only after the sheet is gone, so a
  // call made on closing would be seen.
  await page.getByTestId(security.SHEET_CLOSE).click();
  await expect.element(sheet).not.toBeInTheDocument();
  expect(buy).not.toHaveBeenCalled();

  // Closing the warning once doesn't silence it: the second press brings it up again, and only
  // proceeding calls the handler.
  await buyButton.click();
  await page.getByTestId(security.SHEET_PROCEED).click();
  await expect.poll(() => buy.mock.calls.length).toBe(1);
});

it('never applies the rating of one token to the next, and waits for the right one', async () => {
  await renderFeature(FEATURE);
  open(tokens.dollar);
  await expect.element(entry).toHaveTextContent('Verified');
  await buyButton.click();
  expect(buy).toHaveBeenCalledTimes(1);

  // Collects the texts the entry takes on at each DOM change, because a wrong rating shown for a
  // moment would escape a single check at the end.
  const drawn = new Set<string>();
  const observer = new MutationObserver(() => drawn.add(entry.query()?.textContent ?? ''));
  // Must come before the token changes, so that the new token's rating is still on its way when
  // Buy is pressed.
  await control.setScenario('tokens', 'slow');
  observer.observe(document.body, { subtree: true, childList: true, characterData: true });
  // Changes the params of the open screen instead of opening another one, so anything it remembers
  // from the first token could show up.
  NavigationHolder.navigation?.setParams(paramsOf(judgedTokens.trap));
  await expect.element(page.getByTestId(ids.CONTAINER)).toHaveTextContent('LTRAP');
  // Until the container shows the new symbol, the entry may still belong to the first token, so
  // the texts gathered up to here don't count.
  drawn.clear();
  await buyButton.click();
  await expect.element(sheet).toHaveTextContent('dangerous');
  observer.disconnect();
  expect([...drawn].filter((text) => text.includes('Verified'))).toEqual([]);
  // The one call is from the first token; the press on the second ended in the warning.
  expect(buy).toHaveBeenCalledTimes(1);
});

it('does not present a token that could not be checked as safe', async () => {
  await renderFeature(FEATURE);
  await control.setScenario('tokens', 'failing');
  open(judgedTokens.risky);
  await expect.element(entry).toHaveTextContent('Not checked');
  await buyButton.click();
  // A failed check also holds the purchase back, with a text of its own instead of the one for a
  // dangerous token.
  await expect.element(sheet).toHaveTextContent("couldn't be checked");
  expect(buy).not.toHaveBeenCalled();
});

it("looks up the user's location again when that failed at the start", async () => {
  await control.setScenario('geolocation', 'failing');
  await renderFeature(FEATURE);
  const { GeolocationController } = Engine.context;
  // The first lookup has to fail before the scenario returns to normal; otherwise it could still
  // succeed, and the test would prove nothing about a second one.
  await expect.poll(() => GeolocationController.state.status).toBe('error');
  await control.setScenario('geolocation', 'normal');
  open(judgedTokens.stock);
  // The first lookup ended in an error, so a location in this state shows that another one was
  // made.
  await expect.poll(() => GeolocationController.state.location).toMatch(/^US/);
  await buyButton.click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Not available where you are');
  expect(buy).not.toHaveBeenCalled();
});

it.each([
  { place: 'normal', refusal: 'Not available where you are' },
  { place: 'failing', refusal: "Can't tell where you are" },
  { place: 'mexico', refusal: undefined },
])('offers Ondo securities only where that is allowed ($place)', async ({ place, refusal }) => {
  await control.setScenario('geolocation', place);
  await renderFeature(FEATURE);
  const { GeolocationController } = Engine.context;
  // Waits until the lookup has ended either way, so that the press meets a settled location. The
  // failing case ends in error, the others in complete.
  await expect.poll(() => GeolocationController.state.status).toMatch(/complete|error/);
  open(judgedTokens.stock);
  await expect.element(entry).toHaveTextContent('Verified');
  await expect.element(page.getByTestId(ids.CONTAINER)).toHaveTextContent('Stock');
  await buyButton.click();
  // The handler may run a little after the press, so an allowed purchase is polled for. A case
  // without a refusal text is one where the purchase goes through.
  if (refusal) await expect.element(page.getByRole('dialog')).toHaveTextContent(refusal);
  else await expect.poll(() => buy.mock.calls.length).toBe(1);
  // For a refusal, this is the check that the dialog appeared instead of the purchase and not
  // along with it.
  expect(buy).toHaveBeenCalledTimes(refusal ? 0 : 1);
});
